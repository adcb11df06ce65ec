/*
 * Starts the server program as a child process, learns its address from the first line it prints,
 * and passes address and secret to the game through environment variables. While the object lives,
 * a hook on Http sees requests before they leave: it sets the server's clock, decodes and records
 * what is meant for this server, and applies a pending fault by redirecting the request or
 * changing its reply.
 */
#include "testing/TestServer.h"

#include <fcntl.h>
#include <google/protobuf/message.h>
#include <signal.h>
#include <spawn.h>
#include <sys/wait.h>
#include <unistd.h>

#include <filesystem>

#include "engine/io/Files.h"
#include "protocol/APIConfig.h"
#include "protocol/Body.h"

namespace {

constexpr auto kUrl = "QUILLBARROW_SERVER_URL", kSecret = "QUILLBARROW_SERVER_SECRET";

// In memory where the machine offers that: a busy disk would be the slowest part of a test.
std::string NewFolder() {
  const std::filesystem::path base =
      access("/dev/shm", W_OK) == 0 ? "/dev/shm" : std::filesystem::temp_directory_path();
  // mkdtemp replaces the six X in place, so folder then holds the real name.
  std::string folder = base / "quillbarrow-server-XXXXXX";
  if (!mkdtemp(folder.data())) throw std::runtime_error("no folder for the server");
  return folder;
}

void TimeOut(HttpRequest& request) { request.state = HttpRequest::TimedOut; }

}  // namespace

TestServer::TestServer() : folder_(NewFolder()) {
  // Set before Start, since the child inherits the environment as it is at that moment.
  setenv(kSecret, secret_.c_str(), 1);
  Start();
  Http::waitsForReplies = true;
  Http::onSend += {this, &TestServer::OnSend};
}

TestServer::~TestServer() {
  Http::onSend -= {this, &TestServer::OnSend};
  Http::waitsForReplies = false;
  Stop();
  unsetenv(kUrl);
  unsetenv(kSecret);
  std::error_code error;
  // With an error code the removal doesn't throw, which would end the process from within a
  // destructor.
  std::filesystem::remove_all(folder_, error);
}

void TestServer::Enter(const std::string& file, std::string_view content) {
  if (!Files::Write(folder_ + "/" + file, content)) throw std::runtime_error(file + " can't be written");
}

std::string TestServer::Request::Header(std::string_view header) const {
  for (auto& [known, value] : headers)
    if (known == header) return value;
  return {};
}

std::vector<TestServer::Request> TestServer::Heard(std::string_view name) const {
  auto requests = heard_;
  std::erase_if(requests, [name](auto& request) { return !name.empty() && request.name != name; });
  return requests;
}

// Overwrites a fault still pending for that name; the counts don't add up.
void TestServer::LoseRequests(const std::string& name, int count) { faults_[name] = {count, false, &TimeOut}; }
void TestServer::LoseReplies(const std::string& name, int count) { faults_[name] = {count, true, &TimeOut}; }
void TestServer::SpoilReplies(const std::string& name, int count, std::function<void(HttpRequest&)> change) {
  faults_[name] = {count, true, std::move(change)};
}

void TestServer::Restart() {
  Stop();
  Start();
}

void TestServer::Start() {
  // The server is expected beside the test's own executable, whatever the working directory is.
  std::string program = std::filesystem::read_symlink("/proc/self/exe").parent_path() / "server";
  char* arguments[] = {program.data(), folder_.data(), nullptr};
  int output[2];
  if (pipe2(output, O_CLOEXEC) != 0) throw std::runtime_error("no pipe to the server");
  posix_spawn_file_actions_t actions;
  posix_spawn_file_actions_init(&actions);
  posix_spawn_file_actions_adddup2(&actions, output[1], STDOUT_FILENO);
  const int failure = posix_spawn(&process_, program.c_str(), &actions, nullptr, arguments, environ);
  posix_spawn_file_actions_destroy(&actions);
  // With this end still open here, the read below would wait forever for a server that died
  // without a word.
  close(output[1]);
  url_.clear();
  for (char letter; read(output[0], &letter, 1) == 1 && letter != '\n';) url_ += letter;
  close(output[0]);
  if (failure || url_.empty()) throw std::runtime_error(program + " doesn't start");
  setenv(kUrl, url_.c_str(), 1);
}

void TestServer::Stop() {
  // A process id of 0 would make kill hit the whole process group, this test included.
  if (process_ <= 0) return;
  kill(process_, SIGKILL);
  waitpid(std::exchange(process_, 0), nullptr, 0);
}

void TestServer::OnSend(HttpRequest& sent) {
  static const APIConfig routes;
  // Copied before a fault redirects the request, so Heard shows the address that the game used.
  Request request{.at = Clock::Time(), .url = sent.url, .headers = sent.headers};
  auto* route =
      sent.url.starts_with(url_) ? routes.Find(request.Header("x-method"), sent.url.substr(url_.size())) : nullptr;
  // Requests to other addresses or without a known route go out unchanged and unrecorded.
  if (!route) return;
  if (isOutOfReach) {
    sent.onDone += &TimeOut;
    sent.url = url_ + "/nowhere";
    return;
  }
  // Written before the request leaves, so the server answers it by the game's time.
  Enter("clock", std::to_string(Clock::UtcMs() + aheadMs));
  request.name = route->request;
  request.message = Protocol::Decode(request.name, Body{sent.body, !request.Header("x-gzip").empty()}.Open(secret_));
  if (auto& fault = faults_[request.name]; fault.count > 0) {
    --fault.count;
    sent.onDone += fault.change;
    if (!fault.arrives) sent.url = url_ + "/nowhere";
  }
  heard_.push_back(std::move(request));
}
