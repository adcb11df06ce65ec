#pragma once

// Makes the library's components known to templates, and its windows to the window table. Only tests call this.
void RegisterLibrary();
