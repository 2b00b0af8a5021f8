#pragma once

/// The name under which debuggers and process lists show the calling thread; the system keeps 15 letters of it.
void name_this_thread(char const* name);
