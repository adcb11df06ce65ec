/*
 * Shows the wallet's amount less what flights hold back and less what a running count has yet to
 * add. Each step of a count goes through Refresh(), so a change of the wallet meanwhile shows as
 * well. EnergyBar writes the time left over the number while energy is unlimited.
 */
#include "economy/bar/CurrencyBar.h"

#include "app/UserData.h"
#include "economy/bar/CurrencyGroupManager.h"
#include "economy/energy/EnergyModel.h"
#include "engine/core/Format.h"

namespace {
std::string Minutes(std::int64_t ms) { return Format("{0:D2}:{1:D2}", {ms / 60000, ms / 1000 % 60}); }
}  // namespace

int ResourceView::Landed() const {
  return std::max(0, UserData::Instance().GetRes(resource) - CurrencyGroupManager::Instance().HeldBack(resource));
}

void CurrencyBar::Refresh() { number->SetText(std::max(0, Landed() - (count_.Running() ? uncounted_ : 0))); }

Tween CurrencyBar::CountUp(int arrived, double seconds) {
  // If 20 of an earlier count are still to come and 30 arrive, the new count runs over 50 and the
  // number doesn't jump.
  uncounted_ = arrived + (count_.Running() ? uncounted_ : 0);
  count_.Kill();
  count_ = Tween::Run(this, seconds, [this, all = uncounted_](float part) {
    uncounted_ = static_cast<int>(std::lround(all * (1.0 - part)));
    Refresh();
  });
  Refresh();
  return count_;
}

void EnergyBar::Refresh() {
  CurrencyBar::Refresh();
  ShowTimes();
}

void EnergyBar::ShowTimes() {
  auto& energy = EnergyModel::Instance();
  const auto onTheWay = CurrencyGroupManager::Instance().HeldBack(ResourceId::Infinity_Energy) * 1000LL;
  const auto unlimited = energy.EnergyUnlimitedLeftShowTime() - onTheWay;
  const bool wasUnlimited = std::exchange(isUnlimited_, unlimited > 0);
  // When unlimited energy ends, the text still holds its minutes, so the number must be written
  // again.
  if (isUnlimited_ != wasUnlimited) {
    icon->SetSprite(UserData::GetResourceIcon(isUnlimited_ ? ResourceId::Infinity_Energy : ResourceId::Energy));
    CurrencyBar::Refresh();
  }
  const bool refills = !energy.IsEnergyFull() && !isUnlimited_;
  infinity->SetActive(isUnlimited_);
  plus->SetActive(refills);
  timeBG->SetActive(refills);
  if (refills) timeText->SetText(Minutes(energy.LeftAutoAddEnergyTime()));
  if (isUnlimited_) number->SetText(Minutes(unlimited));
}
