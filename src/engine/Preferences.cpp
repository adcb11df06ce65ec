/*
 * Keeps preferences as texts in memory and stores them in an SQLite file. Getters read only the
 * map; setters change it and note the key, and Flush writes the noted keys in one transaction.
 * Open flushes and closes the former file before it loads the next, and sets a damaged one aside.
 * The maps have no lock and belong to one thread; only tidying is shared with the background job.
 */
#include "engine/Preferences.h"

#include <sqlite3.h>

#include <atomic>
#include <charconv>
#include <filesystem>
#include <functional>
#include <map>
#include <memory>
#include <set>
#include <stdexcept>

#include "engine/Log.h"
#include "engine/Worker.h"

namespace engine {

namespace {

// Statements must go before their store: sqlite3_close refuses while one is left and keeps the
// connection open. Here they are locals, which end before the store is reset.
struct CloseStore {
  void operator()(sqlite3* store) const { sqlite3_close(store); }
  void operator()(sqlite3_stmt* statement) const { sqlite3_finalize(statement); }
};
using Statement = std::unique_ptr<sqlite3_stmt, CloseStore>;

std::unique_ptr<sqlite3, CloseStore> store;
std::map<std::string, std::string, std::less<>> values;  // as the game sees them
std::set<std::string, std::less<>> changed;              // keys whose value on disk is an older one

// 500 pages of 16384 bytes are 8,192,000 bytes.
constexpr int kLongJournal = 500;  // pages, 8 MB
std::atomic<bool> tidying = false;

// Each commit adds to the journal. When it has grown, its pages move to their place, which waits for the disk and so
// happens in the background.
int OnCommit(void*, sqlite3* connection, const char*, int journalPages) {
  // The exchange claims the flag, so at most one job runs at a time. A short journal returns
  // before it touches the flag.
  if (journalPages < kLongJournal || tidying.exchange(true)) return SQLITE_OK;
  Worker::Post([file = std::string(sqlite3_db_filename(connection, nullptr))] {
    sqlite3* own = nullptr;
    if (sqlite3_open(file.c_str(), &own) == SQLITE_OK)
      sqlite3_exec(own, "PRAGMA wal_checkpoint", nullptr, nullptr, nullptr);
    // A failed open usually leaves a connection too, which must be closed. The flag falls last,
    // since Open takes it as the sign that nobody uses the file.
    sqlite3_close(own);
    tidying = false;
    tidying.notify_all();
  });
  return SQLITE_OK;
}

struct Damaged : std::runtime_error {
  using std::runtime_error::runtime_error;
};

// Reads the store's latest error, so it must come before any other call on the store. Damaged is a
// type of its own because Open sets the file aside for that alone, not for a lock or a full disk.
[[noreturn]] void Fail() {
  int code = sqlite3_errcode(store.get());
  if (code == SQLITE_NOTADB || code == SQLITE_CORRUPT) throw Damaged(sqlite3_errmsg(store.get()));
  throw std::runtime_error(sqlite3_errmsg(store.get()));
}

void Run(const char* sql) {
  if (sqlite3_exec(store.get(), sql, nullptr, nullptr, nullptr) != SQLITE_OK) Fail();
}

Statement Prepare(std::string_view sql) {
  sqlite3_stmt* statement = nullptr;
  if (sqlite3_prepare_v2(store.get(), sql.data(), static_cast<int>(sql.size()), &statement, nullptr) != SQLITE_OK)
    Fail();
  return Statement(statement);
}

// SQLITE_STATIC makes no copy, so the text must stay unchanged until the statement has run.
void Bind(const Statement& statement, int place, const std::string& text) {
  if (sqlite3_bind_text64(statement.get(), place, text.data(), text.size(), SQLITE_STATIC, SQLITE_UTF8) != SQLITE_OK)
    Fail();
}

void Load(const std::string& file) {
  sqlite3* opened = nullptr;
  int result = sqlite3_open(file.c_str(), &opened);
  // Taken over even after a failure, because Fail reads the message from it.
  store.reset(opened);
  if (result != SQLITE_OK) Fail();
  sqlite3_busy_timeout(opened, 1000);  // somebody may be copying the file
  // A killed process loses nothing that was flushed. Power that fails may take the last flushes away, never a part of
  // one; waiting for the disk each time would be seen in the frame rate.
  Run("PRAGMA page_size = 16384; PRAGMA journal_mode = WAL; PRAGMA synchronous = NORMAL;"
      "CREATE TABLE IF NOT EXISTS preferences (key TEXT PRIMARY KEY, value TEXT NOT NULL) WITHOUT ROWID");
  // Replaces SQLite's own checkpoint, which would run inside a commit.
  sqlite3_wal_hook(opened, &OnCommit, nullptr);
  auto rows = Prepare("SELECT key, value FROM preferences");
  auto text = [&rows](int column) {
    auto* start = reinterpret_cast<const char*>(sqlite3_column_text(rows.get(), column));
    return std::string(start, static_cast<std::size_t>(sqlite3_column_bytes(rows.get(), column)));
  };
  int step;
  while ((step = sqlite3_step(rows.get())) == SQLITE_ROW) values.emplace(text(0), text(1));
  if (step != SQLITE_DONE) Fail();
}

// Gives the fallback when something is left behind the number, as when "0.5" is read as a whole
// number.
template <class T> T Number(std::string_view key, T fallback) {
  auto found = values.find(key);
  if (found == values.end()) return fallback;
  auto* end = found->second.data() + found->second.size();
  T value{};
  return std::from_chars(found->second.data(), end, value).ptr == end ? value : fallback;
}

template <class T> std::string NumberText(T value) {
  char digits[32];
  return {digits, std::to_chars(digits, std::end(digits), value).ptr};
}

}  // namespace

void Preferences::Open(const std::string& file) {
  Flush();
  // Comes after Flush, whose commit may have started a job on this file.
  tidying.wait(true);
  store.reset();
  values.clear();
  changed.clear();
  if (file.empty()) return;
  std::error_code exists;
  std::filesystem::create_directories(std::filesystem::path(file).parent_path(), exists);
  try {
    Load(file);
  } catch (const Damaged& error) {
    Log::Error("preferences start afresh, the damaged ones are in {0}.damaged: {1}", file, error.what());
    store.reset();
    values.clear();
    // SQLite finds a journal by the name of its file. Left behind, the old one would be taken for
    // the new file's; renamed alike, it stays with the damaged one.
    for (std::string journal : {"", "-wal", "-shm"}) {
      std::error_code missing;
      std::filesystem::rename(file + journal, file + ".damaged" + journal, missing);
    }
    Load(file);
  }
}

bool Preferences::Has(std::string_view key) { return values.contains(key); }

std::string Preferences::GetText(std::string_view key, std::string fallback) {
  auto found = values.find(key);
  return found == values.end() ? fallback : found->second;
}
std::int64_t Preferences::GetInt(std::string_view key, std::int64_t fallback) { return Number(key, fallback); }
double Preferences::GetReal(std::string_view key, double fallback) { return Number(key, fallback); }

void Preferences::SetText(std::string_view key, std::string value) {
  auto [place, added] = values.try_emplace(std::string(key));
  // A new key counts as changed even when its value is empty, which equals what try_emplace has
  // just made.
  if (!added && place->second == value) return;
  place->second = std::move(value);
  changed.emplace(key);
}
void Preferences::SetInt(std::string_view key, std::int64_t value) { SetText(key, NumberText(value)); }
void Preferences::SetReal(std::string_view key, double value) { SetText(key, NumberText(value)); }

void Preferences::Delete(std::string_view key) {
  auto found = values.find(key);
  if (found == values.end()) return;
  values.erase(found);
  changed.emplace(key);
}

void Preferences::DeleteAll() {
  for (auto& [key, value] : values) changed.insert(key);
  values.clear();
}

bool Preferences::Flush() {
  if (!store || changed.empty()) return true;
  try {
    Run("BEGIN IMMEDIATE");
    auto set = Prepare("REPLACE INTO preferences VALUES (?1, ?2)"),
         remove = Prepare("DELETE FROM preferences WHERE key = ?1");
    for (auto& key : changed) {
      // A changed key without a value was deleted.
      auto found = values.find(key);
      auto& statement = found == values.end() ? remove : set;
      Bind(statement, 1, key);
      if (found != values.end()) Bind(statement, 2, found->second);
      if (sqlite3_step(statement.get()) != SQLITE_DONE) Fail();
      // A statement takes new values only after a reset.
      sqlite3_reset(statement.get());
    }
    Run("COMMIT");
    // Only after the commit, so a failed flush leaves the keys for the next try.
    changed.clear();
    return true;
  } catch (const std::exception& error) {
    Log::Error("preferences not written: {0}", error.what());
    sqlite3_exec(store.get(), "ROLLBACK", nullptr, nullptr, nullptr);
    return false;
  }
}

}  // namespace engine
