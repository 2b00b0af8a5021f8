/*
 * Names the calling thread through Linux's `prctl` and ignores the result.
 */
#include "system/thread.h"

#include <sys/prctl.h>

void name_this_thread(char const* name)
{
    prctl(PR_SET_NAME, name);
}
