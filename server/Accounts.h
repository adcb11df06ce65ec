#pragma once
// What the logins (Accounts.cpp) and the bindings (Bindings.cpp) need of each other.

#include "Service.h"
#include "protocol/account.pb.h"

std::string NewToken();  // random, in hexadecimal

std::uint64_t PlayerOfDevice(Visit& visit, const std::string& device);  // a new one for a new device
std::uint64_t NewPlayer(Visit& visit);                                  // whom no device finds
void GiveDevice(Visit& visit, const std::string& device, std::uint64_t player);

std::uint64_t PlayerByBinding(Visit& visit, const CLogin& request);  // 0 for a login that names no person
void TellBindings(Visit& visit, SLogin& reply);
