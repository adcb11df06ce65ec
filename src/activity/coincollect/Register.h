#pragma once

void RegisterCoinCollect();
