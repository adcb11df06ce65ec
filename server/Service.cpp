/*
 * Carries a request from its encrypted body to its encrypted reply. The constructor opens the
 * database and lets the subjects add their tables and handlers; Handle then looks up the handler
 * by the request's name, finds the player by the token, and runs the handler in a transaction with
 * a Visit. Through the Visit, handlers also read the files that the staff has entered.
 */
#include "Service.h"

#include <filesystem>

#include "engine/io/Files.h"
#include "framework/text/StringUtils.h"

namespace {

constexpr std::size_t kLargestMessage = 4 << 20;  // a save has a fiftieth of it

std::shared_ptr<Message> Read(const APIEntry& route, const Body& body, const std::string& secret) {
  try {
    return Decode(route.request, body.Open(secret, kLargestMessage));
  } catch (const std::runtime_error& error) {
    throw Refusal{PARAMETER_ERROR, error.what()};
  }
}

}  // namespace

std::vector<std::string> Visit::NamesIn(const std::string& subfolder) const {
  std::vector<std::string> names;
  std::error_code missing;
  // A missing folder sets the error code instead of throwing, and the loop has nothing to visit.
  // The order of a directory is unspecified, hence the sorting.
  for (auto& file : std::filesystem::directory_iterator(folder + "/" + subfolder, missing))
    if (file.path().extension() == ".json") names.push_back(file.path().stem());
  std::ranges::sort(names);
  return names;
}

// The catch covers `read` as well, so a file with valid JSON but the wrong content is also logged,
// and Entered returns nothing.
void Visit::OpenEntered(const std::string& subfolder, const std::string& name,
                        const std::function<void(const Json&)>& read) const try {
  const auto file = Files::Below(folder + "/" + subfolder, name + ".json");
  if (const auto text = file ? Files::Read(*file) : std::nullopt) read(Json::Parse(*text));
} catch (const std::exception& error) {
  Log::Error("{0}/{1}.json is damaged and skipped: {2}", subfolder, name, error.what());
}

Service::Service(std::string folder, std::string secret)
    : folder(std::move(folder)), secret(std::move(secret)), db(this->folder + "/server.db") {
  db.Atomically([this] {
    for (auto* serve : {&ServeAccounts, &ServeBindings, &ServeCoupons, &ServeProfiles, &ServeEntered, &ServeAnalytics,
                        &ServePayments, &ServeMail, &ServeSupport, &ServeLeaderboards})
      serve(*this);
  });
}

Service::Answer Service::Handle(const APIEntry* route, const std::string& token, const Body& body, bool acceptsGzip) {
  Answer answer{.time = Now()};
  const auto handler = route ? handlers_.find(route->request) : handlers_.end();
  if (handler == handlers_.end()) return {API_NOT_EXISTS_ERROR, "this server doesn't answer that", {}, answer.time};

  const auto reply = Decode(ReplyName(route->request), {});
  try {
    db.Atomically([&] {
      Visit visit{db, folder, secret, url, answer.time, PlayerOf(db, token, answer.time)};
      if (!visit.player && !route->ignoreAuth) throw Refusal{TOKEN_EXPIRE_ERROR, "the token has expired"};
      handler->second(visit, *Read(*route, body, secret), *reply);
      // Reached only if the handler hasn't thrown, so a refused request pushes nothing.
      answer.pushes = std::move(visit.pushes);
    });
  } catch (const Refusal& refusal) {
    answer.error = refusal.code;
    answer.message = refusal.message;
  } catch (const std::exception& error) {
    // The cause goes to the log; the game gets a general message and no body, whatever the handler
    // had put into the reply.
    Log::Error("{0}: {1}", route->request, error.what());
    return {UNKNOWN_ERROR, "the server has failed", {}, answer.time};
  }
  answer.body = Body::Seal(secret, Encode(*reply), acceptsGzip);
  return answer;
}

bool Service::Knows(const std::string& token) { return PlayerOf(db, token, Now()) != 0; }

std::optional<std::string> Service::PublicFile(std::string_view name) const {
  const auto file = Files::Below(folder + "/files", name);
  std::error_code missing;
  return file && std::filesystem::is_regular_file(*file, missing) ? Files::Read(*file) : std::nullopt;
}

// The file "clock" holds the time for those who would rather not wait for it.
std::int64_t Service::Now() const {
  // The file is read at each call, so a change counts from the next request on. Without a whole
  // number in it the system's time is used.
  return StringUtils::ReadWhole<std::int64_t>(Files::Read(folder + "/clock").value_or("")).value_or(Clock::UtcMs());
}
