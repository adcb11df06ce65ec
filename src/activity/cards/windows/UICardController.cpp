/*
 * Lists the themes that the player has met, each with its own download state, and fills the button
 * on the home screen. Showing a tile also starts fetching its files if they are missing, and a tap
 * either opens the theme or goes through the same Download. The files themselves decide whether a
 * theme is ready; inDownload_ only marks a request under way.
 */
#include "activity/cards/windows/UICardController.h"

#include "activity/cards/CardBookActivityModel.h"
#include "activity/cards/CardBookModel.h"
#include "activity/cards/CardThemeFiles.h"
#include "activity/cards/windows/UICardMainController.h"
#include "sdk/storage/StorageCardCollection.h"

namespace {
CardBookActivityModel& CardEvent() { return CardBookActivityModel::Instance(); }
}  // namespace

// --- A theme ---

void UICardItemMono::Show(CardBookThemeState theme) {
  theme_ = theme;
  icon->SetSprite(theme.GetIconSprite());
  newFlag->SetActive(CardEvent().CurrentTheme() == theme);
  download->SetActive(!IsReady());
  Download();
}

void UICardItemMono::PrivateAwake() {
  Bind(button, &UICardItemMono::OnTap);
  Bind(downloadButton, &UICardItemMono::Download);
}

bool UICardItemMono::IsReady() const { return CardThemeFiles::Instance().IsResReady(theme_.Id()); }

void UICardItemMono::OnTap() {
  if (IsReady())
    UICardMainController::Open(theme_);
  else
    Download();
}

void UICardItemMono::Download() {
  // Show, a tap on the tile and the download button all lead here, so a running request must not
  // be started twice.
  if (inDownload_ || IsReady()) return;
  // Set before the request, so that OnDownloadEnded clears it even if the end is reported at once.
  inDownload_ = true;
  downloadButton->GetNode()->SetActive(false);
  progress->GetNode()->SetActive(true);
  ShowProgress(0);
  CardThemeFiles::Instance().TryDownloadRes(theme_.Id(),
                                            {this, [this](float part, const std::string&) { ShowProgress(part); }},
                                            {this, [this](bool) { OnDownloadEnded(); }});
}

void UICardItemMono::ShowProgress(float part) {
  progress->SetValue(part);
  // The cast cuts off the fraction: 0.999 shows as 99%, and 100% appears only when the part
  // reaches 1.
  progressText->SetText(Format("{0}%", {static_cast<int>(part * 100)}));
}

void UICardItemMono::OnDownloadEnded() {
  inDownload_ = false;
  progress->GetNode()->SetActive(false);
  // The files are asked again instead of relying on the reported result. If they are still
  // missing, the panel stays.
  download->SetActive(!IsReady());
}

// --- The list ---

void UICardController::PrivateAwake() {
  BindClose(close);
  exchange->Add<ExchangeButton>();
  wildCards->Add<WildCardStrip>()->enlargement = wildCardView->Add<WildCardView>();
  Every(1, [this] { timeLeft->SetText(CardEvent().GetActivityLeftTimeString()); });
}

// The theme of the current run stands first.
void UICardController::OnOpenWindow(const Args&) {
  std::vector<CardBookThemeState> met;
  for (int id : CardCollection().openThemeList)
    if (CardTables().CardTheme.Find(id)) met.emplace_back(id);
  // Stable, so the other themes keep their saved order: 1, 2, 3 with 3 current becomes 3, 1, 2.
  std::stable_partition(met.begin(), met.end(), [](auto theme) { return CardEvent().CurrentTheme() == theme; });
  themes.Show(met);
}

// --- At home ---

void Home_CardBook::UpdateUI() {
  GetNode()->SetActive(CardEvent().IsRunning());
  timeLeft->SetText(CardEvent().GetActivityLeftTimeString());
  redPoint->GetOrAdd<CardRedPoint>()->Show(CardBookModel::Instance().GetUnViewedCardCount());
}

void Home_CardBook::OnButtonClick() { UICardMainController::Open(CardBookModel::Instance().ThemeInUseOrFirst()); }
