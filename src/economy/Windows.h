#pragma once
// The economy's windows are opened by their paths, so their controllers stay in their files. Each family makes itself
// known, with its samples.

void RegisterFrenzyWindows();
void RegisterLevelWindows();
void RegisterRewardWindows();
void RegisterShortageWindows();
