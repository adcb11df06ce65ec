#pragma once
// Database is the server's memory, one SQLite file. Values are always bound, never written into a statement.
//   if (auto row = db.Run("SELECT version FROM profiles WHERE player = ?", {player})) row.Get<std::uint64_t>(0);

struct sqlite3;

// The file is no database, or damaged.
struct DamagedDatabase : std::runtime_error {
  using std::runtime_error::runtime_error;
};

class Database {
 public:
  struct Row : Args {
    explicit operator bool() const { return !empty(); }
  };

  explicit Database(const std::string& file);  // every failure throws std::runtime_error

  Row Run(std::string_view sql, const Args& values = {});  // the first row of the result, if there is one
  std::vector<Row> Rows(std::string_view sql, const Args& values = {});
  void Atomically(const std::function<void()>& work);  // all of it, or nothing when it throws

 private:
  [[noreturn]] void Fail() const;

  std::unique_ptr<sqlite3, int (*)(sqlite3*)> connection_;
};
