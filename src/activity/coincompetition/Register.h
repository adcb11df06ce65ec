#pragma once

void RegisterCoinCompetition();
