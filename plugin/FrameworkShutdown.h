#pragma once

/** On Linux the framework ends with a module's last instance, on the host's thread, and still takes the thread that it has
    just stopped for its message thread. Debug builds then object to every update that is pending, as the mouse's and
    the focus's are after a window has closed. This makes the thread that ends the framework its message thread.

    Call it when an instance goes, with the message thread locked. */
void prepareFrameworkShutdown();
