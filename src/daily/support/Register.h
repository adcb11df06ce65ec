/*
 * Lets a caller run RegisterSupport without including a support window.
 */
#pragma once

void RegisterSupport();
