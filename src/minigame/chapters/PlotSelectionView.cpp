/*
 * Runs a picture question as a loop. ShowOptions binds the pictures, Choose waits until one is
 * taken, the avatar acts it out, and a wrong choice leads through OfferAnotherTry into the next
 * round. Taps reach the waiting coroutine through signals that are made and bound anew each time.
 * The scene's controls are away during the loop and return after the right choice.
 */
#include "minigame/chapters/PlotSelectionView.h"

#include "config/tables/MiniGameConfigManager.h"
#include "engine/ui/Image.h"
#include "minigame/chapters/PlotAvatar.h"
#include "minigame/chapters/PlotScene.h"

namespace {

constexpr double kHighlightSeconds = 0.1;

// Options count from 1.
std::string EntryOf(const std::vector<std::string>& list, int option) {
  // In a list of two, option 2 reads index 1, while options 0 and 3 are out of range and never
  // index the list.
  return option >= 1 && option <= std::ssize(list) ? list[static_cast<std::size_t>(option - 1)] : "";
}

}  // namespace

Task<> PlotSelectionView::DoSelectionTask(const ChapterNode* node) {
  auto* options = MiniGameConfigManager::Instance().SelectNodeInfoList.Find(node->Id);
  if (!options) co_return Log::Error("Node {0} has no options", node->Id);
  auto& context = Context();
  co_await context.plotScene->TogglePlotUI(false);
  for (;;) {
    const int option = co_await Choose(options);
    const bool isRight = option == options->CorrectOption;
    context.PlayChapterSound(EntryOf(options->SelectAudio, option));
    co_await context.avatar->PlayOption(EntryOf(options->OptionAnimtion, option), isRight);
    if (isRight) break;
    co_await OfferAnotherTry();
    context.avatar->TakePose();
  }
  co_await context.plotScene->TogglePlotUI(true);
}

void PlotSelectionView::AfterBind() {
  for (auto* part : {question.get(), tryAgainGroup.get(), skip1->GetNode(), skip2->GetNode()}) part->SetActive(false);
  // The first tap only swaps the two buttons. Choose binds the second one for each question, as it
  // needs that question's right option.
  Bind(skip1, [this] {
    skip1->GetNode()->SetActive(false);
    skip2->GetNode()->SetActive(true);
  });
}

Task<int> PlotSelectionView::Choose(const MiniGame::SelectNodeInfo* options) {
  const Signal chosen;
  // Shared with the callbacks, which stay bound to the buttons after this coroutine has ended.
  const auto choice = std::make_shared<int>();
  const Callback<void(int)> choose = [chosen, choice](int option) {
    // The pictures stay up during the highlight, so a second tap can still come. The first one
    // counts.
    if (chosen.Completed()) return;
    *choice = option;
    chosen.Complete();
  };
  ShowOptions(*options, choose);
  Bind(skip2, [choose, options] { choose(options->CorrectOption); });
  skip1->GetNode()->SetActive(true);
  co_await chosen;

  for (auto* skip : {skip1->GetNode(), skip2->GetNode()}) skip->SetActive(false);
  // The highlight goes by place on the screen, not by option number. With the order 2, 3, 1,
  // option 1 is at place 2, the third child.
  const auto place =
      static_cast<std::size_t>(std::ranges::find(options->OptionOrder, *choice) - options->OptionOrder.begin());
  if (place < selectGroup->Children().size()) selectGroup->Children()[place]->Find("BGSelect")->SetActive(true);
  co_await Seconds(kHighlightSeconds);
  question->SetActive(false);
  co_return *choice;
}

void PlotSelectionView::ShowOptions(const MiniGame::SelectNodeInfo& options, const Callback<void(int)>& choose) {
  const int chapterId = Context().chapter->ChapterId;
  for (std::size_t place = 0; place < selectGroup->Children().size(); ++place) {
    auto* button = selectGroup->Children()[place];
    // Children beyond the number of options are switched off, and switched on again for a question
    // that needs them.
    button->SetActive(place < options.OptionOrder.size());
    if (!button->Active()) continue;
    const int option = options.OptionOrder[place];
    button->Find("BGSelect")->SetActive(false);
    button->Find("Icon")->Get<Image>()->SetSprite(
        Format("Chapter{0}_NodeIconAtlas/chapter_{0}_action_{1}_0{2}", {chapterId, options.Id, option}));
    Bind(button->Get<Button>(), [choose, option] { choose(option); });
  }
  question->SetActive(true);
}

Task<> PlotSelectionView::OfferAnotherTry() {
  const Signal pressed;
  Bind(tryAgain, [pressed] { pressed.Complete(); });
  tryAgainGroup->SetActive(true);
  co_await pressed;
  tryAgainGroup->SetActive(false);
}
