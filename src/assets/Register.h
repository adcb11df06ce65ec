#pragma once

void RegisterAssets();  // the components of the asset check
