/*
 * Records calls in a bounded list and delivers reports as tasks, in the manner a test has chosen.
 */
#include "ads/pretend/StandIn.h"

#include "framework/async/Async.h"

std::vector<std::string> StandIn::Calls(std::string_view beginning) const {
  std::vector<std::string> found;
  for (auto& call : calls)
    if (call.starts_with(beginning)) found.push_back(call);
  return found;
}

void StandIn::Note(std::string call) {
  constexpr std::size_t kCallsKept = 300;
  // Thrown before anything is written, so a call to a broken service leaves no trace in calls.
  if (isBroken) throw std::runtime_error("the test " + name_ + " is broken");
  Log::Note("Test {0}: {1}", name_, call);
  if (calls.size() == kCallsKept) calls.pop_front();
  calls.push_back(std::move(call));
}

// The settings are copied here; changing them later doesn't touch a report already waiting.
void StandIn::Report(std::function<void()> report) { Tasks::Start(this, Deliver(std::move(report), reports)); }

Task<> StandIn::Deliver(std::function<void()> report, Reports manner) {
  if (manner.delay > 0) co_await RealSeconds(manner.delay);
  for (int time = 0; time < manner.times; ++time) {
    if (manner.fromWorker)
      Async::RunOnAsyncThread(report);
    else
      report();
  }
}
