#pragma once
// Films are made of the game's own sprites, which move a little while a slow camera comes closer. content/README.md
// tells how they are written.
//   <Film><Shot seconds="3" zoom="1 1.1"><Actor sprite="PortraitsAtlas/wren" at="360 800" to="500 800"/></Shot></Film>

#include "Content.h"
#include "engine/scene/Template.h"

bool IsFilm(const Source& source);

// Writes the descriptions of the sprites that a film shows into it, so that it depends on them and on no others.
void CastFilms(Content& content);

std::string ShootFilm(const Source& source, const std::shared_ptr<Look>& look);  // an MP4 file
