/*
 * Offers the single call that joins the chapters to the app.
 */
#pragma once

void RegisterChapters();
