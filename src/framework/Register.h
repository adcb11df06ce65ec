#pragma once

// Makes the framework's components known to templates.
void RegisterFramework();
