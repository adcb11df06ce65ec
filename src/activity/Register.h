#pragma once

void RegisterActivities();
