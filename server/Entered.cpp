// What the staff of a live game would enter: files in the data folder, read anew for each request. README.md lists
// them.

#include "Service.h"
#include "protocol/abtest_api.pb.h"
#include "protocol/account.pb.h"
#include "protocol/activity.pb.h"
#include "protocol/notification_api.pb.h"
#include "protocol/others.pb.h"
#include "protocol/remote_config.pb.h"

namespace {

void GetConfig(Visit& visit, const CGetConfig& request, SGetConfig& reply) {
  const auto document = visit.Entered("config", request.route(), [](const Json& entered) { return entered.Write(); });
  if (document) reply.mutable_config()->set_json(*document);
}

// Moves a run to its latest repetition that has begun, which has an id of its own.
void Repeat(ResActivity& run, std::uint32_t everyDays, std::uint64_t now) {
  const std::uint64_t everyMs = everyDays * std::uint64_t{86'400'000};
  if (everyMs == 0 || now < run.start_time()) return;
  const auto round = (now - run.start_time()) / everyMs;
  run.set_activity_id(run.activity_id() + "-" + std::to_string(round + 1));
  run.set_start_time(run.start_time() + round * everyMs);
  run.set_end_time(run.end_time() + round * everyMs);
  if (run.reward_end_time() > 0) run.set_reward_end_time(run.reward_end_time() + round * everyMs);
}

// The runs that have begun, until their last reward has lapsed.
void GetResActivities(Visit& visit, const CGetResActivities&, SGetResActivities& reply) {
  for (const std::uint64_t now = visit.now; auto& name : visit.NamesIn("activities")) {
    const auto run = visit.Entered("activities", name, [&](const Json& entered) {
      ResActivity latest;
      latest.set_activity_id(name);
      FromJson(entered, latest);
      Repeat(latest, entered["RepeatDays"].Get<std::uint32_t>(), now);
      return latest;
    });
    const bool isListed = run && now >= run->start_time() && now < std::max(run->end_time(), run->reward_end_time());
    if (isListed) *reply.add_activities() = *run;
  }
}

// The announcements within their time. A picture without an address is one of the folder "files".
void ListAnnouncements(Visit& visit, const CListAnnouncements&, SListAnnouncements& reply) {
  for (const std::uint64_t now = visit.now; auto& [name, news] : visit.AllEntered<Announcement>("announcements")) {
    const bool hasEnded = news.manual_end() || (news.end_time() != 0 && now >= news.end_time());
    if (now < news.start_time() || hasEnded) continue;
    news.set_announcement_id(name);
    if (news.img_url().find("://") == std::string::npos) news.set_img_url(visit.url + "/files/" + news.img_url());
    *reply.add_announcement() = news;
  }
}

// The same for every player; empty without a file.
template <class Request> void AsEntered(Visit& visit, const Request&, ReplyOf<Request>& reply) {
  using Reply = ReplyOf<Request>;
  reply = visit.Entered("replies", NameOf(reply), &Visit::AsMessage<Reply>).value_or(Reply());
}

std::vector<std::shared_ptr<Message>> ReadPushes(const Json& channel) {
  std::vector<std::shared_ptr<Message>> pushes;
  for (auto& [type, content] : channel.Members()) {
    const auto message = Decode(type, {});
    FromJson(content, *message);
    auto push = std::make_shared<PNotificationMessage>();
    push->set_notification_type(type);
    push->set_notification_data(Encode(*message));
    pushes.push_back(std::move(push));
  }
  return pushes;
}

void JoinChannel(Visit& visit, const CJoinNotificationChannel& request, SJoinNotificationChannel&) {
  visit.pushes = visit.Entered("channels", request.channel_id(), &ReadPushes).value_or(visit.pushes);
}

}  // namespace

std::optional<RunTimes> TimesOfRun(Visit& visit, const std::string& activityId) {
  auto time = [](std::uint64_t ms) { return static_cast<std::int64_t>(std::min<std::uint64_t>(ms, INT64_MAX)); };
  SGetResActivities listed;
  GetResActivities(visit, {}, listed);
  for (auto& run : listed.activities())
    if (run.activity_id() == activityId) return RunTimes{.start = time(run.start_time()), .end = time(run.end_time())};
  return std::nullopt;
}

void ServeEntered(Service& service) {
  service.On(&GetConfig);
  service.On(&GetResActivities);
  service.On(&AsEntered<CGetABTestConfig>);
  service.On(&AsEntered<CGetTestGroups>);
  service.On(&AsEntered<CGetSegmentationConfig>);
  service.On(&ListAnnouncements);
  service.On(&JoinChannel);
}
