#include "ads/Register.h"

void RegisterAds() {}
