#pragma once

// The generated project names this file. A compiled plug-in needs no data of its own here: like the prebuilt one, it reads
// its project from its bundle's Contents/Resources.
