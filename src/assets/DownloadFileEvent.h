#pragma once

#include <string>

// A download has come to a new stage: "finish" once the file lies checked in its place.
struct DownloadFileEvent {
  std::string name;  // a bundle's name ends in ".ab"
  std::string stage;
  int bytesDownloaded = 0;
  std::string data;
};
