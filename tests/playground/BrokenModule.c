/* A plug-in that ends or holds up whatever program loads it. */

#include <signal.h>
#include <unistd.h>

int ModuleEntry (void* handle)
{
    (void) handle;

   #if MODULE_HANGS
    for (;;)
        pause();
   #else
    return raise (SIGKILL); /* leaves no core file */
   #endif
}
