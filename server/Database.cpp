/*
 * Runs SQL on one SQLite connection and turns failures into exceptions. Each call prepares a
 * statement, binds its values, steps it to the end and finalizes it, so no statement outlives its
 * call. Run goes through Rows and keeps the first row, and Atomically puts many such calls into
 * one transaction.
 */
#include "Database.h"

#include <sqlite3.h>

namespace {

Database::Row ReadRow(sqlite3_stmt* statement) {
  Database::Row row;
  for (int column = 0; column < sqlite3_data_count(statement); ++column) {
    if (sqlite3_column_type(statement, column) == SQLITE_INTEGER) {
      row.emplace_back(sqlite3_column_int64(statement, column));
    } else {
      // The text is asked for before its length, since the call may convert the value first. A
      // NULL becomes an empty text.
      auto* text = reinterpret_cast<const char*>(sqlite3_column_text(statement, column));
      row.emplace_back(std::string_view(text, sqlite3_column_bytes(statement, column)));
    }
  }
  return row;
}

}  // namespace

// SQLite leaves foreign keys off for each new connection; without that setting the tables' ON
// DELETE clauses would do nothing.
Database::Database(const std::string& file) : connection_(nullptr, &sqlite3_close) {
  sqlite3* opened = nullptr;
  const int result = sqlite3_open(file.c_str(), &opened);
  // Even a failed open can leave a handle, which Fail reads and the destructor must close.
  connection_.reset(opened);
  if (result != SQLITE_OK) Fail();
  sqlite3_busy_timeout(opened, 5000);
  // Whoever copies the file of an ended server has all of it: the journal holds something only if that was killed in
  // the middle of a transaction.
  for (auto* setting : {"PRAGMA synchronous = NORMAL", "PRAGMA journal_mode = TRUNCATE", "PRAGMA foreign_keys = ON"})
    Run(setting);
}

Database::Row Database::Run(std::string_view sql, const Args& values) {
  auto rows = Rows(sql, values);
  return rows.empty() ? Row() : std::move(rows.front());
}

std::vector<Database::Row> Database::Rows(std::string_view sql, const Args& values) {
  sqlite3_stmt* statement = nullptr;
  // Only the first statement of the text is compiled; anything after it is ignored.
  if (sqlite3_prepare_v2(connection_.get(), sql.data(), static_cast<int>(sql.size()), &statement, nullptr) != SQLITE_OK)
    Fail();
  const std::unique_ptr<sqlite3_stmt, int (*)(sqlite3_stmt*)> owner(statement, &sqlite3_finalize);
  for (int place = 1; auto& value : values) {
    const auto text = value.Get<std::string>();
    // The text lasts for one turn of the loop, so SQLITE_TRANSIENT has SQLite copy it.
    const int result = value.IsWhole() ? sqlite3_bind_int64(statement, place++, value.Get<std::int64_t>())
                                       : sqlite3_bind_text64(statement, place++, text.data(), text.size(),
                                                             SQLITE_TRANSIENT, SQLITE_UTF8);
    if (result != SQLITE_OK) Fail();
  }

  std::vector<Row> rows;
  for (int step = sqlite3_step(statement); step != SQLITE_DONE; step = sqlite3_step(statement)) {
    if (step != SQLITE_ROW) Fail();
    rows.push_back(ReadRow(statement));
  }
  return rows;
}

void Database::Atomically(const std::function<void()>& work) {
  // The write lock is taken at once, so work that reads first can't fail later on getting it.
  // SQLite doesn't nest BEGIN, so work must not call Atomically.
  Run("BEGIN IMMEDIATE");
  try {
    work();
    Run("COMMIT");
  } catch (...) {
    // Not through Run, whose own exception would replace the one being passed on.
    sqlite3_exec(connection_.get(), "ROLLBACK", nullptr, nullptr, nullptr);
    throw;
  }
}

void Database::Fail() const {
  const int error = sqlite3_errcode(connection_.get());
  const auto* message = sqlite3_errmsg(connection_.get());
  if (error == SQLITE_NOTADB || error == SQLITE_CORRUPT) throw DamagedDatabase(message);
  throw std::runtime_error(message);
}
