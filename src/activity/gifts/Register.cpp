#include "activity/gifts/Register.h"

void RegisterGifts() {}

void ListGiftsTables(TableFamilies&) {}
