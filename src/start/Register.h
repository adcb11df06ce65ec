#pragma once

void RegisterStart();  // the login, the arrivals at home and on the board, the services' notices and the reminders
