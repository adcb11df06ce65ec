/*
 * Splits each address into a Link and hands it to the listener, or queues it until Listen replays
 * the queue in order of arrival.
 */
#include "platform/DeepLinks.h"

void DeepLinks::Open(std::string_view address) {
  // The fragment is cut off first, so a "?" behind "#" starts no query: "x#y?z" leaves rawQuery
  // empty.
  const auto beforeFragment = address.substr(0, address.find('#'));
  const auto mark = beforeFragment.find('?');
  Link link{.address = std::string(address), .rawQuery = {}};
  if (mark != beforeFragment.npos) link.rawQuery = beforeFragment.substr(mark + 1);
  if (listener_)
    listener_(link);
  else
    waiting_.push_back(std::move(link));
}

void DeepLinks::Listen(Callback<void(const Link&)> listener) {
  listener_ = std::move(listener);
  for (auto& link : std::exchange(waiting_, {})) listener_(link);
}
