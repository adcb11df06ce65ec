#pragma once
// Mistakes collects what the packer logs as errors. They are shown as warnings, since the rest of the content works.

#include <string>

namespace Mistakes {

void Listen();
int OnThisThread();
std::string All();  // one a line

}  // namespace Mistakes
