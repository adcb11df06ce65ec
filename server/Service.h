#pragma once
// Service answers the game's requests, however they came. It deciphers, finds out who asks, and lets the request's
// handler fill the reply in one transaction. A subject adds its tables and handlers in one function:
//   void ServeMail(Service& service) { service.On(&ListMail); }
//   void ListMail(Visit& visit, const CListMail& request, SListMail& reply);

#include "Database.h"
#include "engine/core/Json.h"
#include "protocol/APIConfig.h"
#include "protocol/Body.h"
#include "protocol/Protocol.h"
#include "protocol/error_code.pb.h"

using namespace Protocol;

// Thrown by a handler. What it has written is undone; what it has put into the reply goes along.
struct Refusal {
  ErrorCode code;
  std::string message;
};

// One request, as its handler sees it.
struct Visit {
  Database& db;
  const std::string& folder;
  const std::string& secret;
  const std::string& url;                        // of this server
  std::int64_t now = 0;                          // Unix milliseconds
  std::uint64_t player = 0;                      // by the token; 0 only on a route that needs no login
  std::vector<std::shared_ptr<Message>> pushes;  // follow the reply, if the request came over a socket

  // What `read` makes of a file that the staff has entered below the data folder; nothing without that file. One that
  // it can't read is logged by its name, and counts as missing.
  template <class Read> auto Entered(const std::string& subfolder, const std::string& name, Read read) const {
    std::optional<std::invoke_result_t<Read, const Json&>> entered;
    OpenEntered(subfolder, name, [&](const Json& document) { entered = read(document); });
    return entered;
  }
  template <class T> static T AsMessage(const Json& document) {
    T message;
    FromJson(document, message);
    return message;
  }
  // Every file of a subfolder as a message, by its name without the ending.
  template <class T> std::map<std::string, T> AllEntered(const std::string& subfolder) const {
    std::map<std::string, T> messages;
    for (auto& name : NamesIn(subfolder))
      if (auto message = Entered(subfolder, name, &AsMessage<T>)) messages.emplace(name, std::move(*message));
    return messages;
  }
  std::vector<std::string> NamesIn(const std::string& subfolder) const;  // in their order

 private:
  void OpenEntered(const std::string& subfolder, const std::string& name,
                   const std::function<void(const Json&)>& read) const;
};

class Service {
 public:
  struct Answer {
    ErrorCode error = SUCCESS;
    std::string message;
    Body body;
    std::int64_t time = 0;
    std::vector<std::shared_ptr<Message>> pushes;
  };

  Service(std::string folder, std::string secret);

  template <class Request> void On(void (*handler)(Visit&, const Request&, ReplyOf<Request>&)) {
    handlers_[Request::descriptor()->name()] = [handler](Visit& visit, const Message& request, Message& reply) {
      handler(visit, static_cast<const Request&>(request), static_cast<ReplyOf<Request>&>(reply));
    };
  }

  Answer Handle(const APIEntry* route, const std::string& token, const Body& body, bool acceptsGzip);
  bool Knows(const std::string& token);
  std::optional<std::string> PublicFile(std::string_view name) const;  // of the folder "files", which anybody may read

  const std::string folder, secret;
  std::string url;  // the listener tells it
  const APIConfig routes;
  Database db;

 private:
  std::int64_t Now() const;

  std::map<std::string, std::function<void(Visit&, const Message&, Message&)>, std::less<>> handlers_;
};

// The subjects.
void ServeAccounts(Service& service);
void ServeBindings(Service& service);
void ServeCoupons(Service& service);
void ServeProfiles(Service& service);
void ServeEntered(Service& service);
void ServeLeaderboards(Service& service);
void ServeAnalytics(Service& service);
void ServePayments(Service& service);
void ServeMail(Service& service);
void ServeSupport(Service& service);

// Remove the files that belong to a player whose account is deleted.
void ForgetMail(const Visit& visit);
void ForgetSupport(const Visit& visit);

std::uint64_t PlayerOf(Database& db, const std::string& token, std::int64_t now);  // 0 for a token that doesn't count

// Newcomers get higher numbers than this player, whose files are here. A database that has replaced a lost one may not
// know him.
void PassOver(Database& db, std::uint64_t player);

struct RunTimes {
  std::int64_t start = 0, end = 0;
};
std::optional<RunTimes> TimesOfRun(Visit& visit, const std::string& activityId);  // of one that is listed now
