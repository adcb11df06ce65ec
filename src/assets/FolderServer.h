#pragma once
// FolderServer is a resource server for tests: it hands out the files of a folder on this machine.

#include "engine/Files.h"
#include "engine/LocalServer.h"

struct FolderServer : LocalServer {
  explicit FolderServer(std::string folder)
      : LocalServer([folder = std::move(folder)](const std::string& request) {
          const auto content = Files::Read(folder + PathOf(request));
          return content ? Found(*content) : Missing();
        }) {
    url += '/';
  }
};
