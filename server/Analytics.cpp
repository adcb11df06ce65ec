// What the game tells of its players: the latest events, and each player's properties.

#include "Service.h"
#include "engine/core/Bytes.h"
#include "protocol/bi.pb.h"
#include "protocol/personas_api.pb.h"

namespace {

constexpr int kEventsKept = 10'000, kLargestBatch = 128;
constexpr std::size_t kLargestEvent = 8192;  // bytes; a larger one is passed over

// Events come without a login too. They belong to the player of the token, whomever they name.
void SendEvents(Visit& visit, const CSendEvents& request, SSendEvents&) {
  if (request.bi_events_size() > kLargestBatch) throw Refusal{PARAMETER_ERROR, "the batch has too many events"};
  for (auto& event : request.bi_events())
    if (event.ByteSizeLong() <= kLargestEvent)
      visit.db.Run("INSERT INTO events (player, received_at, event) VALUES (NULLIF(?, 0), ?, ?)",
                   {visit.player, visit.now, ToBase64(event.SerializeAsString())});
  visit.db.Run("DELETE FROM events WHERE id <= (SELECT MAX(id) FROM events) - ?", {kEventsKept});
}

void GetPersonas(Visit& visit, const CGetPersonas&, SGetPersonas& reply) {
  const auto kept = visit.db.Run("SELECT json FROM personas WHERE player = ?", {visit.player});
  FromJson(Json::Parse(kept.Get<std::string>(0, "{}")), *reply.mutable_personas());
  reply.mutable_personas()->set_player_id(visit.player);
}

void UpdatePersonas(Visit& visit, const CUpdatePersonas& request, SUpdatePersonas&) {
  visit.db.Run("REPLACE INTO personas VALUES (?, ?)", {visit.player, ToJson(request.personas()).Write()});
}

}  // namespace

void ServeAnalytics(Service& service) {
  service.db.Run(
      "CREATE TABLE IF NOT EXISTS events (id INTEGER PRIMARY KEY, player INTEGER REFERENCES players ON DELETE CASCADE,"
      " received_at INTEGER NOT NULL, event TEXT NOT NULL)");
  service.db.Run(
      "CREATE TABLE IF NOT EXISTS personas (player INTEGER PRIMARY KEY REFERENCES players ON DELETE CASCADE,"
      " json TEXT NOT NULL)");
  service.On(&SendEvents);
  service.On(&GetPersonas);
  service.On(&UpdatePersonas);
}
