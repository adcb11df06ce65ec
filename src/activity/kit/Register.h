#pragma once
// The pieces that the windows of several live events share.

void RegisterActivityKit();
