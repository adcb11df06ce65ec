// Each player's save. Whoever reads or writes it names the version that should be here, and gets the save back when it
// is another.

#include "Service.h"
#include "protocol/profile.pb.h"

namespace {

// Returns only if the versions are equal. Otherwise the save has to be in the reply before the
// throw, since Handle sends the reply along with a refusal: with version 7 here and 5 expected,
// the game gets version 7, its text and the conflict.
template <class Reply> void Expect(Visit& visit, std::uint64_t version, Reply& reply) {
  const auto kept = visit.db.Run("SELECT version, json FROM profiles WHERE player = ?", {visit.player});
  if (!kept) throw Refusal{PROFILE_NOT_EXISTS_ERROR, "the player has no save here"};
  if (kept.Get<std::uint64_t>(0) == version) return;
  reply.mutable_profile()->set_version(kept.Get<std::uint64_t>(0));
  reply.mutable_profile()->set_json(kept.Get<std::string>(1));
  throw Refusal{PROFILE_VERSION_CONFLICTION_ERROR, "the save here is another one"};
}

// The game takes nothing else back, and could never replace it.
bool IsSave(const Profile& profile) try {
  // The database holds signed 64-bit integers, so a version above their maximum wouldn't fit.
  return profile.version() <= std::numeric_limits<std::int64_t>::max() && Json::Parse(profile.json()).IsObject();
} catch (const JsonError&) {
  return false;
}

void Keep(Visit& visit, const Profile& profile) {
  if (!IsSave(profile)) throw Refusal{PARAMETER_ERROR, "that is no save"};
  // The player is the primary key, so this replaces the old save and there is one row at most.
  visit.db.Run("REPLACE INTO profiles VALUES (?, ?, ?)", {visit.player, profile.version(), profile.json()});
}

void GetProfile(Visit& visit, const CGetProfile& request, SGetProfile& reply) {
  Expect(visit, request.old_version(), reply);
}

void CreateProfile(Visit& visit, const CCreateProfile& request, SCreateProfile&) {
  if (visit.db.Run("SELECT 1 FROM profiles WHERE player = ?", {visit.player}))
    throw Refusal{PROFILE_EXISTS_ERROR, "the player has a save here"};
  Keep(visit, request.profile());
}

// With version 7 here, an old_version of 7 and a profile of version 8, the row becomes 8 and the
// reply names just that version.
void UpdateProfile(Visit& visit, const CUpdateProfile& request, SUpdateProfile& reply) {
  Expect(visit, request.old_version(), reply);
  Keep(visit, request.profile());
  reply.mutable_profile()->set_version(request.profile().version());
}

}  // namespace

void ServeProfiles(Service& service) {
  service.db.Run(
      "CREATE TABLE IF NOT EXISTS profiles (player INTEGER PRIMARY KEY REFERENCES players ON DELETE CASCADE,"
      " version INTEGER NOT NULL, json TEXT NOT NULL)");
  service.On(&GetProfile);
  service.On(&CreateProfile);
  service.On(&UpdateProfile);
}
