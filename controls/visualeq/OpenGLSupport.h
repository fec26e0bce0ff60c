#pragma once

namespace Vantrel::GUI
{

/** False where attaching a context would bring the program down: the framework takes for granted that an
    X display offers OpenGL. Asks the display once.
*/
bool canAttachOpenGL();

} // namespace Vantrel::GUI
