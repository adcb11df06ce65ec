#pragma once

void RegisterHome();
