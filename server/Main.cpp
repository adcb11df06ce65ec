// The local stand-in for the game's server. It prints its address and serves until whoever has started it ends.

#include <signal.h>
#include <sys/prctl.h>
#include <sys/stat.h>

#include <cstdio>
#include <filesystem>

#include "Listener.h"
#include "Service.h"
#include "framework/text/StringUtils.h"

namespace {

// With a damaged database the server would never start again. A new one gets the saves back from the players' devices.
Service Open(const std::string& folder, const std::string& secret) {
  try {
    return {folder, secret};
  } catch (const DamagedDatabase& error) {
    std::fprintf(stderr, "server.db is set aside as server.db.damaged: %s\n", error.what());
  }
  const auto file = folder + "/server.db";
  std::filesystem::rename(file, file + ".damaged");
  for (auto* more : {"-journal", "-wal", "-shm"}) std::filesystem::remove(file + more);
  return {folder, secret};
}

}  // namespace

int main(int count, char** arguments) try {
  const char* secret = std::getenv("QUILLBARROW_SERVER_SECRET");
  const auto port = StringUtils::ReadWhole<std::uint16_t>(count == 3 ? arguments[2] : "0");
  if (count < 2 || count > 3 || !port || !secret || !*secret) {
    std::fprintf(stderr, "Usage: QUILLBARROW_SERVER_SECRET=... %s DATA_FOLDER [PORT]\n", arguments[0]);
    return 2;
  }
  prctl(PR_SET_PDEATHSIG, SIGTERM);
  umask(S_IRWXG | S_IRWXO);
  std::filesystem::create_directories(arguments[1]);
  Service service = Open(arguments[1], secret);
  Listener listener(service, *port);
  std::puts(listener.Url().c_str());
  std::fflush(stdout);
  listener.Run();
  return 1;
} catch (const std::exception& error) {
  std::fprintf(stderr, "The server can't start: %s\n", error.what());
  return 1;
}
