#pragma once
// A score says who plays which note when. ReadScore makes it from a <Sound> or a <Music>; content/README.md tells how
// they are written. It throws what it doesn't understand.

#include <pugixml.hpp>
#include <string>
#include <vector>

// An instrument of the sound font, and how it stands in the room.
struct Voice {
  std::string instrument;
  double volume = 1, pan = 0, room = 0.4;  // all up to 1; a pan of -1 is left
  double attack = 0;                       // seconds until it has its whole strength
  double cut = 0;                          // hertz from which on its overtones fade, for a softer tone; 0 leaves them
  double early = 0;                        // seconds by which it begins ahead, because its tone comes late
  double strum = 0;                        // seconds from tone to tone of a chord
  double breath = 0;                       // up to 1: how much a long note swells and fades
};

struct Note {
  double begin = 0, length = 0;  // in seconds
  int key = 0;                   // 60 is C4
  double strength = 0;           // 0 to 1
  int slide = 0;                 // semitones up or down to where it ends
};

struct Part {
  Voice voice;
  std::vector<Note> notes;
};

struct Score {
  double length = 0;  // in seconds; of music alone, which then begins again
  std::vector<Part> parts;
};

Score ReadScore(pugi::xml_node piece);
