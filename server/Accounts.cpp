// Players and their logins. A player is known by a device id, or by a binding, and has one login at a time. Of a token
// only its digest is kept.

#include "Accounts.h"

#include <openssl/crypto.h>
#include <openssl/rand.h>

#include "engine/core/Bytes.h"
#include "framework/text/Sha1.h"
#include "protocol/others.pb.h"

namespace {

constexpr std::int64_t kTokenLifetime = 3'600'000;
constexpr std::size_t kLongestDeviceId = 256;

void CheckDeviceId(const std::string& device) {
  if (device.empty() || device.size() > kLongestDeviceId) throw Refusal{PARAMETER_ERROR, "that is no device id"};
}

std::uint64_t ByRefreshToken(Visit& visit, const CLogin& request) {
  const auto row =
      visit.db.Run("SELECT player FROM logins WHERE refresh_token = ?", {Sha1::HashEx(request.refresh_token())});
  if (!row) throw Refusal{REFRESH_TOKEN_EXPIRE_ERROR, "the player has logged in elsewhere"};
  return row.Get<std::uint64_t>(0);
}

std::uint64_t ByDevice(Visit& visit, const CLogin& request) {
  auto& device = request.device_id();
  if (request.checksum().empty()) throw Refusal{PARAMETER_ERROR, "the login has no proof"};
  const auto proof = Sha1::HashEx(device + visit.secret);
  if (request.checksum().size() != proof.size() ||
      CRYPTO_memcmp(request.checksum().data(), proof.data(), proof.size()) != 0)
    throw Refusal{CHECKSUM_ERROR, "the checksum is wrong"};
  return PlayerOfDevice(visit, device);
}

std::uint64_t Recognise(Visit& visit, const CLogin& request) {
  if (!request.refresh_token().empty()) return ByRefreshToken(visit, request);
  const auto bound = PlayerByBinding(visit, request);
  return bound != 0 ? bound : ByDevice(visit, request);
}

// A renewal keeps its refresh token, so that one whose reply is lost can be made again.
void Login(Visit& visit, const CLogin& request, SLogin& reply) {
  const bool renews = !request.refresh_token().empty();
  reply.set_player_id(Recognise(visit, request));
  TellBindings(visit, reply);
  reply.set_token(NewToken());
  reply.set_refresh_token(renews ? request.refresh_token() : NewToken());
  reply.set_expire(kTokenLifetime);
  reply.set_timestamp(visit.now);
  visit.db.Run("REPLACE INTO logins VALUES (?, ?, ?, ?)",
               {reply.player_id(), Sha1::HashEx(reply.token()), Sha1::HashEx(reply.refresh_token()),
                visit.now + kTokenLifetime});
}

void HeartBeat(Visit& visit, const CHeartBeat&, SHeartBeat& reply) { reply.set_timestamp(visit.now); }

void DeleteAccount(Visit& visit, const CDeleteAccount& request, SDeleteAccount&) {
  if (!request.confirm()) throw Refusal{PARAMETER_ERROR, "the deletion isn't confirmed"};
  visit.db.Run("DELETE FROM players WHERE id = ?", {visit.player});  // and with it every row that names the player
  ForgetMail(visit);
  ForgetSupport(visit);
}

}  // namespace

void ServeAccounts(Service& service) {
  service.db.Run(
      "CREATE TABLE IF NOT EXISTS players (id INTEGER PRIMARY KEY AUTOINCREMENT, device TEXT NOT NULL UNIQUE)");
  service.db.Run(
      "CREATE TABLE IF NOT EXISTS logins (player INTEGER PRIMARY KEY REFERENCES players ON DELETE CASCADE,"
      " token TEXT NOT NULL UNIQUE, refresh_token TEXT NOT NULL UNIQUE, expires_at INTEGER NOT NULL)");
  service.On(&Login);
  service.On(&HeartBeat);
  service.On(&DeleteAccount);
}

std::uint64_t PlayerOf(Database& db, const std::string& token, std::int64_t now) {
  return db.Run("SELECT player FROM logins WHERE token = ? AND expires_at > ?", {Sha1::HashEx(token), now})
      .Get<std::uint64_t>(0);
}

// The database never gives a number twice, so a row that comes and goes is enough. No device has an empty name.
void PassOver(Database& db, std::uint64_t player) {
  const bool isSlipOfStaff = !std::in_range<int>(player);
  if (isSlipOfStaff) return;
  db.Run("INSERT OR IGNORE INTO players VALUES (?, '')", {player});
  db.Run("DELETE FROM players WHERE device = ''");
}

std::string NewToken() {
  std::string bytes(24, '\0');
  if (RAND_bytes(reinterpret_cast<unsigned char*>(bytes.data()), static_cast<int>(bytes.size())) != 1)
    throw std::runtime_error("no random bytes for a token");
  return ToHex(bytes);
}

std::uint64_t PlayerOfDevice(Visit& visit, const std::string& device) {
  CheckDeviceId(device);
  auto row = visit.db.Run("SELECT id FROM players WHERE device = ?", {device});
  if (!row) row = visit.db.Run("INSERT INTO players (device) VALUES (?) RETURNING id", {device});
  return row.Get<std::uint64_t>(0);
}

// A player without a device has an id in its place that nobody can guess.
std::uint64_t NewPlayer(Visit& visit) { return PlayerOfDevice(visit, NewToken()); }

void GiveDevice(Visit& visit, const std::string& device, std::uint64_t player) {
  CheckDeviceId(device);
  visit.db.Run("UPDATE players SET device = ? WHERE device = ?", {NewToken(), device});
  visit.db.Run("UPDATE players SET device = ? WHERE id = ?", {device, player});
}
