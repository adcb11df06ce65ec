// The people whom players are bound to: a name at a provider. A social name is proven by a token of the test sign-in,
// an e-mail address by a code that is left in the outbox. Of a code only its digest is kept.

#include "Accounts.h"
#include "engine/io/Files.h"
#include "framework/text/Sha1.h"
#include "protocol/TestToken.h"

namespace {

// The name goes both into the token check and into the provider column of bindings, so a changed
// name would cut off the rows already stored. The two error codes let the shared functions refuse
// in each provider's own terms.
struct Provider {
  const char* name;
  ErrorCode badProof, taken;
};
constexpr Provider kFacebook{
    .name = "facebook", .badProof = FACEBOOK_AUTH_EXPIRE_ERROR, .taken = FACEBOOK_ALREADY_BINDED_ERROR};
constexpr Provider kApple{
    .name = "apple", .badProof = APPLE_ID_AUTH_EXPIRE_ERROR, .taken = APPLE_ID_ALREADY_BINDED_ERROR};
constexpr Provider kEmail{.name = "email", .badProof = EMAIL_VERIFY_ERROR, .taken = EMAIL_ALREADY_BINDED_ERROR};

// Ten minutes, in the milliseconds of visit.now.
constexpr std::int64_t kCodeLifetime = 600'000;
// Only live codes count. A used one is deleted and makes room again.
constexpr int kCodesInALifetime = 5;
constexpr std::size_t kCodeLength = 12;  // too long to be guessed, since a refusal leaves no count of attempts behind
constexpr std::size_t kLongestAddress = 200;

std::string NameByToken(const Visit& visit, const Provider& provider, const std::string& token) {
  const auto name = TestToken::Check(token, provider.name, visit.now, visit.secret);
  if (!name) throw Refusal{provider.badProof, "the token doesn't count"};
  return *name;
}

// In lower case. It names a file, so it has only plain letters.
std::string Address(std::string email) {
  // The parameter is unsigned because isalnum is undefined for a negative char.
  auto isPlain = [](unsigned char letter) {
    return std::isalnum(letter) || std::string_view("@.+-_").find(letter) != std::string::npos;
  };
  const auto at = email.find('@');
  const bool hasParts = std::ranges::count(email, '@') == 1 && at > 0 && email.find('.', at + 2) < email.size() - 1;
  if (!hasParts || email.size() > kLongestAddress || !std::ranges::all_of(email, isPlain))
    throw Refusal{EMAIL_FORMAT_ERROR, "that is no e-mail address"};
  for (auto& letter : email) letter = static_cast<char>(std::tolower(letter));
  return email;
}

// A code counts once.
std::string AddressByCode(Visit& visit, const std::string& email, const std::string& code) {
  const auto address = Address(email);
  // Check and use are one statement: a row comes back only if a live code was there to delete.
  // Other codes for the address stay valid.
  const auto used =
      visit.db.Run("DELETE FROM email_codes WHERE address = ? AND code = ? AND expires_at > ? RETURNING 1",
                   {address, Sha1::HashEx(code), visit.now});
  if (!used) throw Refusal{kEmail.badProof, "the code doesn't count"};
  return address;
}

// Callers take 0 for nobody, which no player's id can be, as SQLite counts them from 1.
std::uint64_t BoundPlayer(Visit& visit, const Provider& provider, const std::string& name) {
  return visit.db.Run("SELECT player FROM bindings WHERE provider = ? AND name = ?", {provider.name, name})
      .Get<std::uint64_t>(0);
}

std::string BoundName(Visit& visit, const Provider& provider, std::uint64_t player) {
  return visit.db.Run("SELECT name FROM bindings WHERE provider = ? AND player = ?", {provider.name, player})
      .Get<std::string>(0);
}

// Binding the same pair again succeeds without a change, so a request can be repeated. If player 7
// has "ann", then "ann" for 8 is refused as taken, and "bob" for 7 as a duplicate. The checks come
// before the insert so that the game gets these codes and not a failed UNIQUE constraint.
void Bind(Visit& visit, const Provider& provider, const std::string& name, std::uint64_t player) {
  const auto owner = BoundPlayer(visit, provider, name);
  if (owner == player) return;
  if (owner != 0) throw Refusal{provider.taken, "that is another player's"};
  if (!BoundName(visit, provider, player).empty())
    throw Refusal{DATABASE_DUPLICATE_KEY_ERROR, "the player is bound to somebody else"};
  visit.db.Run("INSERT INTO bindings VALUES (?, ?, ?)", {provider.name, name, player});
}

// A person whom nobody knows gets the device's player, unless that one is somebody else's.
std::uint64_t PlayerOfPerson(Visit& visit, const Provider& provider, const std::string& name,
                             const std::string& device) {
  // The binding goes before the device, so a known person reaches the same player from any device.
  if (const auto bound = BoundPlayer(visit, provider, name)) return bound;
  auto player = PlayerOfDevice(visit, device);
  // A binding at any provider counts, not just at this one. If the device's player 7 is bound to
  // an Apple name and an unknown Facebook name logs in there, that person gets a new player 8, and
  // the device still finds 7. Were 7 unbound, the person would take it over with all its progress.
  if (visit.db.Run("SELECT 1 FROM bindings WHERE player = ?", {player})) player = NewPlayer(visit);
  Bind(visit, provider, name, player);
  return player;
}

void BindFacebook(Visit& visit, const CBindFacebook& request, SBindFacebook& reply) {
  const auto name = NameByToken(visit, kFacebook, request.facebook_token());
  Bind(visit, kFacebook, name, visit.player);
  reply.set_facebook_id(name);
  reply.set_facebook_name(name);
}

void BindApple(Visit& visit, const CBindApple& request, SBindApple& reply) {
  const auto name = NameByToken(visit, kApple, request.apple_identity_token());
  Bind(visit, kApple, name, visit.player);
  reply.set_apple_account_id(name);
}

void SendEmailVerify(Visit& visit, const CSendEmailVerify& request, SSendEmailVerify&) {
  const auto address = Address(request.email());
  // Lapsed codes of every address go first, so that the count below sees only live ones.
  visit.db.Run("DELETE FROM email_codes WHERE expires_at <= ?", {visit.now});
  if (visit.db.Run("SELECT count(*) FROM email_codes WHERE address = ?", {address}).Get<int>(0) >= kCodesInALifetime)
    throw Refusal{EMAIL_COUNT_ERROR, "too many codes were asked for"};
  // Twelve hexadecimal digits are 48 random bits.
  const auto code = NewToken().substr(0, kCodeLength);
  visit.db.Run("INSERT INTO email_codes VALUES (?, ?, ?)", {address, Sha1::HashEx(code), visit.now + kCodeLifetime});
  // Address() lets no slash through, so the file stays in the outbox folder.
  if (!Files::Write(visit.folder + "/outbox/" + address + ".txt", code))
    throw std::runtime_error("the outbox can't be written");
}

// The reply carries the address in lower case, as it is stored, and not as the player typed it.
void BindEmailVerify(Visit& visit, const CBindEmailVerify& request, SBindEmailVerify& reply) {
  const auto address = AddressByCode(visit, request.email(), request.verify());
  Bind(visit, kEmail, address, visit.player);
  reply.set_email(address);
}

// The device that asks keeps the player.
template <const Provider& provider, class Request>
void Unbind(Visit& visit, const Request& request, ReplyOf<Request>&) {
  const auto wasBound =
      visit.db.Run("DELETE FROM bindings WHERE provider = ? AND player = ? RETURNING 1", {provider.name, visit.player});
  // A player made by NewPlayer has a random device id, so without its binding no login could find
  // it. If the phone found 7 while the person played 8, it finds 8 from now on, and 7 gets a
  // random id. When nothing was bound, the devices stay as they are.
  if (wasBound) GiveDevice(visit, request.device_id(), visit.player);
}

// This server sends no push messages.
void BindFirebase(Visit&, const CBindFirebase&, SBindFirebase&) {}

}  // namespace

void ServeBindings(Service& service) {
  // The inserts name no columns, so the order of the columns here matters to them.
  service.db.Run(
      "CREATE TABLE IF NOT EXISTS bindings (provider TEXT NOT NULL, name TEXT NOT NULL,"
      " player INTEGER NOT NULL REFERENCES players ON DELETE CASCADE, UNIQUE (provider, name), UNIQUE (player, "
      "provider))");
  // Nothing is unique here, since an address may have several live codes at once.
  service.db.Run(
      "CREATE TABLE IF NOT EXISTS email_codes (address TEXT NOT NULL, code TEXT NOT NULL, expires_at INTEGER NOT "
      "NULL)");
  service.On(&BindFacebook);
  service.On(&BindApple);
  service.On(&SendEmailVerify);
  service.On(&BindEmailVerify);
  service.On(&Unbind<kFacebook, CUnbindFacebook>);
  service.On(&Unbind<kApple, CUnbindApple>);
  service.On(&Unbind<kEmail, CUnbindEmailVerify>);
  service.On(&BindFirebase);
}

// The first field that is filled decides, in the order Facebook, Apple, e-mail. A bad proof throws
// and doesn't fall back to the device; only a login without any of the three returns 0 and goes on
// to the device's checksum.
std::uint64_t PlayerByBinding(Visit& visit, const CLogin& request) {
  auto& device = request.device_id();
  if (!request.facebook_token().empty())
    return PlayerOfPerson(visit, kFacebook, NameByToken(visit, kFacebook, request.facebook_token()), device);
  if (!request.apple_identity_token().empty())
    return PlayerOfPerson(visit, kApple, NameByToken(visit, kApple, request.apple_identity_token()), device);
  if (!request.email().empty())
    return PlayerOfPerson(visit, kEmail, AddressByCode(visit, request.email(), request.verify()), device);
  return 0;
}

// The player is read from the reply, so Login has to set player_id before it calls this.
void TellBindings(Visit& visit, SLogin& reply) {
  reply.set_facebook_id(BoundName(visit, kFacebook, reply.player_id()));
  reply.set_facebook_name(reply.facebook_id());
  reply.set_apple_account_id(BoundName(visit, kApple, reply.player_id()));
  reply.set_email(BoundName(visit, kEmail, reply.player_id()));
}
