#pragma once

/// Sets the calling thread's name for debuggers and process lists. The system keeps only the first 15 bytes.
void name_this_thread(char const* name);
