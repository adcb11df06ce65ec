/*
 * Plays a phone's store behind the Billing interface, with its receipts in a JSON file. Buy queues
 * a question whose answer is shared with the sheet, or preset by a test; Poll turns answered
 * questions into kept sales or failures. A later Poll tells the listener of a sale, and Confirm
 * settles it. Init merely notes that a start is due, because the listener is at hand only in Poll.
 */
#include "store/pretend/PretendStore.h"

#include "engine/core/Json.h"
#include "engine/io/Files.h"
#include "platform/OutsideServices.h"
#include "sdk/ConfigurationController.h"
#include "ui/ServeWindow.h"
#include "ui/WindowSamples.h"

namespace {

std::string TillFile() { return Files::DataFolder() + "/pretend/store.json"; }

std::string PriceOf(const Billing::Ware& ware) { return Format("${0:F2}", {ware.dollars}); }

// Whatever closes the sheet without an answer cancels.
void OpenSheet(const Billing::Ware& ware, const std::shared_ptr<PretendStore::Answer>& answer) {
  // The answer is shared with the window. When that can't open, nobody would ever fill it in and
  // the question would wait forever, so it fails at once.
  if (!UIManager::Instance().OpenWindow(UINameConst::UITestStore, {ware, answer})) *answer = PretendStore::Fail;
}

}  // namespace

class UITestStoreController : public UIWindowController {
  Part<Text> name{this, "Root/Ware/Name"}, price{this, "Root/Ware/Price"};
  Part<Button> pay{this, "Root/ButtonPay"}, later{this, "Root/ButtonLater"}, cancel{this, "Root/ButtonCancel"};

  void PrivateAwake() override {
    Bind(pay, [this] { Say(PretendStore::Pay); });
    Bind(later, [this] { Say(PretendStore::Defer); });
    BindClose(cancel);
  }

  void OnOpenWindow(const Args& args) override {
    const auto ware = args.Get<Billing::Ware>(0);
    name->SetText("&key." + ware.name);
    price->SetText(PriceOf(ware));
    answer_ = args.Get<std::shared_ptr<PretendStore::Answer>>(1);
    // Holds the shared answer itself rather than the window, so it doesn't depend on the
    // controller still being there. Say writes before it closes, so a given answer is no longer
    // Ask here and stands.
    WhenClosed([answer = answer_] {
      if (*answer == PretendStore::Ask) *answer = PretendStore::Cancel;
    });
  }

  void Say(PretendStore::Answer answer) {
    *answer_ = answer;
    AnimCloseWindow();
  }

  std::shared_ptr<PretendStore::Answer> answer_;
};

void RegisterPretendStore() {
  auto& billing = OutsideServices::Instance().billing;
  // Steps in only where no billing has been set, so it must run after whatever sets a real one.
  if (!billing && ConfigurationController::MayPretend()) billing = std::make_shared<PretendStore>();
  ServeWindow<UITestStoreController>(UINameConst::UITestStore, {.windowLayer = UIWindowLayer::Max});
  WindowSamples::Instance().Add(UINameConst::UITestStore, [] {
    OpenSheet({.name = "shop_season_pass_gold", .dollars = 14.99f}, std::make_shared<PretendStore::Answer>());
  });
}

PretendStore& PretendStore::Current() {
  // The cast gives null both when there is no billing and when it is of another kind; either way
  // this throws.
  auto* store = dynamic_cast<PretendStore*>(OutsideServices::Instance().billing.get());
  if (!store) throw std::logic_error("this game has no test store");
  return *store;
}

std::vector<std::string> PretendStore::OpenTransactions() const {
  std::vector<std::string> transactions;
  // Deferred sales count here from the moment they are made, even before their approval.
  for (auto& sale : till_.sales)
    if (!sale.isConfirmed) transactions.push_back(sale.transaction);
  return transactions;
}

PretendStore::PretendStore() {
  try {
    if (const auto text = Files::Read(TillFile())) ReadJson(*text, till_);
  } catch (const JsonError& error) {
    Log::Error("the test store's receipts can't be read: {0}", error.what());
  }
}

void PretendStore::Init(Catalogue catalogue) {
  catalogue_ = std::move(catalogue);
  isStarting_ = true;
}

void PretendStore::Buy(const std::string& productId) {
  // A copy of the preset, so a test that changes the preset later doesn't alter purchases already
  // begun.
  const auto decision = std::make_shared<Answer>(answer);
  auto* ware = WareOf(productId);
  // Fail keeps the sheet shut, and so keeps a null ware from being dereferenced below. Decide
  // checks both cases again and reports the exact reason instead of a declined payment.
  if (!ware || HasSale(productId)) *decision = Fail;
  if (*decision == Ask) OpenSheet(*ware, decision);
  questions_.push_back({productId, decision});
}

void PretendStore::Confirm(const std::string& transactionId) {
  const auto sale = std::ranges::find(till_.sales, transactionId, &Sale::transaction);
  // A lost confirmation leaves the sale open, so it is told of again after the next Init.
  if (losesConfirms || sale == till_.sales.end()) return;
  sale->isConfirmed = true;
  // A consumable's sale goes, so that HasSale lets it be bought again. Others stay as proof of
  // ownership. The erase invalidates the iterator, so the flag is set before it.
  if (auto* ware = WareOf(sale->product); !ware || ware->type == EProductType::CONSUMABLE) till_.sales.erase(sale);
  Keep();
}

// A sale is told of in the frame after it was made, so that the game can die in between.
void PretendStore::Poll(Listener& listener) {
  if (isStarting_) {
    isStarting_ = false;
    Start(listener);
  }
  if (isStarted_ && !holdsReports) TellOfSales(listener);
  // The list is taken out first, so a Buy made by the listener during the loop goes into the new
  // list and can't disturb this one. Questions still open are put back for the next frame.
  for (auto& question : std::exchange(questions_, {})) {
    if (*question.answer == Ask)
      questions_.push_back(question);
    else
      Decide(question.product, *question.answer, listener);
  }
}

void PretendStore::Start(Listener& listener) {
  if (!startsUp) return listener.OnInitializeFailed(InitializationFailureReason::PurchasingUnavailable);
  // The price is rounded to whole cents because a float can't hold 14.99 exactly: times 100 it
  // rounds to 1499, and divided by 100.0 it is the nearest double.
  std::vector<Product> products;
  for (auto& ware : catalogue_)
    products.push_back({.id = ware.id,
                        .hasReceipt = HasSale(ware.id),
                        .localizedPrice = std::round(ware.dollars * 100) / 100.0,
                        .localizedPriceString = PriceOf(ware),
                        .isoCurrencyCode = "USD"});
  // Each successful start tells anew of what is still unconfirmed, as after a restart of the game.
  for (auto& sale : till_.sales) sale.isTold = false;
  isStarted_ = true;
  listener.OnInitialized(std::move(products));
}

void PretendStore::Decide(const std::string& product, Answer decision, Listener& listener) {
  using enum PurchaseFailureReason;
  if (!WareOf(product)) return listener.OnPurchaseFailed(product, ProductUnavailable, "it isn't in the catalogue");
  // Needed again here: two purchases of one product may be queued before either is decided. The
  // first makes a sale, and the second ends as a duplicate.
  if (HasSale(product)) return listener.OnPurchaseFailed(product, DuplicateTransaction, "it has a receipt");
  if (decision == Silence) return;
  if (decision == Cancel) return listener.OnPurchaseFailed(product, UserCancelled, "");
  if (decision == Fail) return listener.OnPurchaseFailed(product, PaymentDeclined, "");

  // A deferred sale becomes due 30 * 1000 = 30,000 ms from now; 0 makes it due at once.
  const bool isKept = Sell(product, decision == Defer ? Clock::UtcMs() + kApprovalSeconds * 1000 : 0);
  if (!isKept) return listener.OnPurchaseFailed(product, PaymentDeclined, "its receipt can't be written");
  if (decision == Defer) listener.OnDeferred(product);
}

bool PretendStore::Sell(const std::string& product, std::int64_t approvedAt) {
  ++till_.count;
  till_.sales.push_back({.product = product,
                         .transaction = Format("pretend-{0}-{1}", {Clock::UtcMs(), till_.count}),
                         .approvedAt = approvedAt});
  if (Keep()) return true;
  // Without a written receipt there is no sale, or HasSale would block the next try. The count
  // stays raised, so its number isn't used twice.
  till_.sales.pop_back();
  return false;
}

void PretendStore::TellOfSales(Listener& listener) {
  // Receipts are collected before any is told, because the listener may call Confirm from
  // ProcessPurchase, and that can erase from the sales being walked.
  std::vector<Receipt> receipts;
  for (auto& sale : till_.sales) {
    if (sale.isTold || sale.isConfirmed || sale.approvedAt > Clock::UtcMs()) continue;
    sale.isTold = true;
    receipts.insert(receipts.end(), tellsTwice ? 2 : 1, {sale.product, sale.transaction, "pretended"});
  }
  for (auto& receipt : receipts) listener.ProcessPurchase(receipt);
}

bool PretendStore::HasSale(const std::string& product) const {
  return std::ranges::count(till_.sales, product, &Sale::product) > 0;
}

const Billing::Ware* PretendStore::WareOf(const std::string& product) const {
  const auto found = std::ranges::find(catalogue_, product, &Ware::id);
  return found == catalogue_.end() ? nullptr : &*found;
}

bool PretendStore::Keep() const { return Files::Write(TillFile(), WriteJson(till_)); }
