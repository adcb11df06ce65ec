#pragma once

// The windows that every feature uses: notices, the message box, hints and the spinner.
void RegisterUI();
