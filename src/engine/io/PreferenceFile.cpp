#include "engine/io/PreferenceFile.h"

#include <fcntl.h>
#include <sqlite3.h>
#include <sys/file.h>
#include <unistd.h>

#include <atomic>
#include <chrono>
#include <filesystem>
#include <stdexcept>
#include <thread>

#include "engine/core/Bytes.h"
#include "engine/core/Log.h"
#include "engine/core/Worker.h"

namespace engine {

namespace {

namespace fs = std::filesystem;

std::string claimed;
constexpr int kLongJournal = 64;  // pages, 1 MB
std::atomic<bool> tidying = false;

// A game whose window has closed still saves and clears up. Whoever starts it again at once waits for that.
constexpr std::chrono::seconds kLongestFarewell(3);

bool IsTaken(int folder) { return flock(folder, LOCK_EX | LOCK_NB) != 0 && errno == EWOULDBLOCK; }

// Each commit adds to the journal. When it has grown, its pages move to their place, which waits for the disk and so
// happens in the background.
int OnCommit(void*, sqlite3* connection, const char*, int journalPages) {
  if (journalPages < kLongJournal || tidying.exchange(true)) return SQLITE_OK;
  Worker::Post([file = std::string(sqlite3_db_filename(connection, nullptr))] {
    sqlite3* own = nullptr;
    if (sqlite3_open(file.c_str(), &own) == SQLITE_OK)
      sqlite3_exec(own, "PRAGMA wal_checkpoint", nullptr, nullptr, nullptr);
    sqlite3_close(own);
    tidying = false;
    tidying.notify_all();
  });
  return SQLITE_OK;
}

// The file is at fault, and not the device.
struct Damaged : std::runtime_error {
  using std::runtime_error::runtime_error;
};

std::string Column(sqlite3_stmt* row, int column) {
  auto* start = reinterpret_cast<const char*>(sqlite3_column_text(row, column));
  return {start, start + sqlite3_column_bytes(row, column)};
}

bool HasContent(const std::string& file) {
  std::error_code error;
  return fs::file_size(file, error) > 0 && error != std::errc::no_such_file_or_directory;
}

std::string Uri(std::string_view file) {
  std::string uri = "file:";
  for (char letter : file) uri += "%" + ToHex({&letter, 1});
  return uri;
}

}  // namespace

PreferenceFile::PreferenceFile(std::string file) : file_(std::move(file)) {}

PreferenceFile::~PreferenceFile() {
  Disconnect();
  if (folder_ >= 0) close(folder_);
  if (claimed == file_) claimed.clear();
}

bool PreferenceFile::Claim() {
  const auto folder = fs::path(file_).parent_path();
  std::error_code exists;
  fs::create_directories(folder, exists);
  folder_ = open(folder.c_str(), O_RDONLY | O_CLOEXEC);
  const auto giveUp = std::chrono::steady_clock::now() + kLongestFarewell;
  while (IsTaken(folder_)) {
    if (std::chrono::steady_clock::now() > giveUp) return false;
    std::this_thread::sleep_for(std::chrono::milliseconds(50));
  }
  claimed = file_;
  return true;
}

std::string PreferenceFile::CopyFile() { return claimed.empty() ? "" : claimed + ".copy"; }

void PreferenceFile::RemoveCopies() {
  for (std::string ending : {".copy", ".damaged", ".damaged-wal", ".damaged-shm"}) {
    std::error_code missing;
    if (!claimed.empty()) fs::remove(claimed + ending, missing);
  }
}

PreferenceFile::Values PreferenceFile::Read() {
  Values values;
  for (auto connect : {&PreferenceFile::ConnectToWrite, &PreferenceFile::ConnectToRead}) {
    try {
      (this->*connect)();
      ReadRows(values);
      if (connect == &PreferenceFile::ConnectToRead) Disconnect();
      return values;
    } catch (const Damaged& damage) {
      if (SetAside(damage.what())) Write(values, {});
      return values;
    } catch (const std::exception& error) {
      Log::Warning("{0}: {1}", file_, error.what());
      Disconnect();
    }
  }
  isUnread_ = HasContent(file_);
  return values;
}

bool PreferenceFile::Write(const Values& values, const Keys& changed) {
  if (changed.empty() && !isNew_) return true;
  if (isUnread_) return false;
  std::string failure;
  for (int attempt = 0; attempt < 2; ++attempt) {
    try {
      if (!connection_) ConnectToWrite();
      WriteRows(values, changed);
      return true;
    } catch (const Damaged& damage) {
      failure = damage.what();
      if (!SetAside(damage.what())) break;
    } catch (const std::exception& error) {
      failure = error.what();
      sqlite3_exec(connection_.get(), "ROLLBACK", nullptr, nullptr, nullptr);
      if (!WaitForDisk()) Disconnect();  // gives the journal's room back
    }
  }
  Log::Error("preferences not written: {0}", failure);
  return false;
}

bool PreferenceFile::WaitForDisk() {
  tidying.wait(true);
  return connection_ && sqlite3_wal_checkpoint_v2(connection_.get(), nullptr, SQLITE_CHECKPOINT_TRUNCATE, nullptr,
                                                  nullptr) == SQLITE_OK;
}

void PreferenceFile::Close::operator()(sqlite3* connection) const { sqlite3_close(connection); }
void PreferenceFile::Close::operator()(sqlite3_stmt* statement) const { sqlite3_finalize(statement); }

void PreferenceFile::Connect(const std::string& name, int flags) {
  sqlite3* opened = nullptr;
  const int result = sqlite3_open_v2(name.c_str(), &opened, flags, nullptr);
  connection_.reset(opened);
  if (result != SQLITE_OK) Fail();
  sqlite3_busy_timeout(opened, 1000);  // somebody may be copying the file
}

void PreferenceFile::ConnectToWrite() try {
  Connect(file_, SQLITE_OPEN_READWRITE | SQLITE_OPEN_CREATE);
  std::error_code readOnly;  // The login's tokens lie here. The journal takes the same rights.
  fs::permissions(file_, fs::perms::group_all | fs::perms::others_all, fs::perm_options::remove, readOnly);
  // A killed process loses nothing that was written. Power that fails may take the last writes away, never a part of
  // one; waiting for the disk each time would be seen in the frame rate.
  Run("PRAGMA page_size = 16384; PRAGMA journal_mode = WAL; PRAGMA synchronous = NORMAL;"
      "CREATE TABLE IF NOT EXISTS preferences (key TEXT PRIMARY KEY, value TEXT NOT NULL) WITHOUT ROWID");
  sqlite3_wal_hook(connection_.get(), &OnCommit, nullptr);
} catch (...) {
  Disconnect();
  throw;
}

// Without making any file: the journal's index stays in memory.
void PreferenceFile::ConnectToRead() {
  Connect(Uri(file_) + (HasContent(file_ + "-wal") ? "?vfs=unix-none" : "?immutable=1"),
          SQLITE_OPEN_READONLY | SQLITE_OPEN_URI);
  Run("PRAGMA locking_mode = EXCLUSIVE");
  if (!HasContent(file_)) throw std::runtime_error("there is nothing to read");
}

void PreferenceFile::Disconnect() {
  tidying.wait(true);
  connection_.reset();
}

void PreferenceFile::ReadRows(Values& values) {
  const auto rows = Prepare("SELECT key, value FROM preferences");
  int step;
  while ((step = sqlite3_step(rows.get())) == SQLITE_ROW) values.emplace(Column(rows.get(), 0), Column(rows.get(), 1));
  if (step != SQLITE_DONE) Fail();

  // What reading doesn't touch could fail every write, or put it where the next start doesn't look.
  const auto check = Prepare("PRAGMA integrity_check(1)");
  if (sqlite3_step(check.get()) != SQLITE_ROW) Fail();
  if (const auto finding = Column(check.get(), 0); finding != "ok") throw Damaged(finding);
}

void PreferenceFile::WriteRows(const Values& values, const Keys& changed) {
  Run("BEGIN IMMEDIATE");
  const auto set = Prepare("REPLACE INTO preferences VALUES (?1, ?2)"),
             remove = Prepare("DELETE FROM preferences WHERE key = ?1");
  auto run = [this](const Statement& statement, std::initializer_list<std::string_view> texts) {
    for (int place = 0; auto text : texts)
      if (sqlite3_bind_text64(statement.get(), ++place, text.data(), text.size(), SQLITE_STATIC, SQLITE_UTF8) !=
          SQLITE_OK)
        Fail();
    if (sqlite3_step(statement.get()) != SQLITE_DONE) Fail();
    sqlite3_reset(statement.get());
  };
  for (auto& [key, value] : values)
    if (isNew_ || changed.contains(key)) run(set, {key, value});
  for (auto& key : changed)
    if (!values.contains(key)) run(remove, {key});
  Run("COMMIT");
  isNew_ = false;
}

bool PreferenceFile::SetAside(const char* damage) {
  Log::Error("The preferences are damaged and set aside as {0}.damaged: {1}", file_, damage);
  Disconnect();
  for (std::string journal : {"", "-wal", "-shm"}) {
    std::error_code missing;
    fs::remove(file_ + ".damaged" + journal, missing);
    fs::rename(file_ + journal, file_ + ".damaged" + journal, missing);
  }
  isUnread_ = HasContent(file_);
  isNew_ = true;
  return !isUnread_;
}

void PreferenceFile::Run(const char* sql) {
  if (sqlite3_exec(connection_.get(), sql, nullptr, nullptr, nullptr) != SQLITE_OK) Fail();
}

PreferenceFile::Statement PreferenceFile::Prepare(const char* sql) {
  sqlite3_stmt* statement = nullptr;
  if (sqlite3_prepare_v2(connection_.get(), sql, -1, &statement, nullptr) != SQLITE_OK) Fail();
  return Statement(statement);
}

void PreferenceFile::Fail() const {
  const std::string message = sqlite3_errmsg(connection_.get());
  switch (sqlite3_errcode(connection_.get())) {
    case SQLITE_READONLY:  // which a wrong byte in its header can say too
      if (sqlite3_extended_errcode(connection_.get()) == SQLITE_READONLY && access(file_.c_str(), W_OK) == 0)
        throw Damaged(message);
      [[fallthrough]];
    case SQLITE_FULL:
    case SQLITE_IOERR:
    case SQLITE_CANTOPEN:
    case SQLITE_PERM:
    case SQLITE_BUSY:
    case SQLITE_LOCKED:
    case SQLITE_PROTOCOL: throw std::runtime_error(message);
    default: throw Damaged(message);  // also when memory runs out, since a damaged length may ask for any amount
  }
}

}  // namespace engine
