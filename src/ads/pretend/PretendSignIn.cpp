/*
 * Keeps one name as the whole state of the sign-in: empty means signed out, anything else is both
 * the user's id and display name. The name is read from a file at construction, and SignInAs,
 * which the dialog and LogOut both use, changes it in memory and on disk together. Tokens and
 * Graph answers are built from it when asked for. Callbacks go through Report, so they can be
 * delayed or repeated like a real service's.
 */
#include "ads/pretend/PretendSignIn.h"

#include "engine/io/Files.h"
#include "protocol/TestToken.h"
#include "sdk/ConfigurationController.h"
#include "ui/UIManager.h"
#include "ui/UIRoot.h"

namespace {

// 60 days are 5,184,000,000 ms, more than 32 bits can hold, hence the LL.
constexpr std::int64_t kTokenLifetimeMs = 60 * 86'400'000LL;

std::string File() { return Files::DataFolder() + "/pretend/signin.json"; }

// A missing file is read as an empty object, and broken JSON or a name that TestToken doesn't
// accept also ends as "", so a damaged file means signed out and doesn't stop the start.
std::string KeptName() try {
  const auto name = Json::Parse(Files::Read(File()).value_or("{}"))["name"].Get<std::string>();
  return TestToken::IsName(name) ? name : "";
} catch (const JsonError&) {
  return "";
}

}  // namespace

class UITestSignInController : public UIWindowController {
 public:
  // Hears the name when the window has gone. It is empty when the player, or the game, has closed it without one.
  void Ask(Callback<void(const std::string&)> onAnswer) {
    // The lambda shares ownership of the text, so the answer doesn't depend on the window's
    // members still being there when it runs.
    WhenClosed([chosen = chosen_, onAnswer] { onAnswer(*chosen); });
  }

 private:
  Part<InputField> name{this, "Root/Name"};
  Part<Button> signIn{this, "Root/ButtonSignIn"}, cancel{this, "Root/ButtonCancel"}, close{this, "Root/ButtonClose"};
  // Stays empty until SignIn accepts a name, which is how cancelling and closing come to be told
  // apart from signing in.
  const std::shared_ptr<std::string> chosen_ = std::make_shared<std::string>();

  void PrivateAwake() override {
    name->limit = TestToken::kLongestName;
    // The field limits letters and length while typing, but SignIn still checks the whole name.
    name->accepts = &TestToken::IsNameLetter;
    name->SetValue("wren");
    Bind(signIn, &UITestSignInController::SignIn);
    BindClose(cancel);
    BindClose(close);
  }

  void SignIn() {
    // A name that isn't valid leaves the window open and puts the cursor back in the field.
    if (!TestToken::IsName(name->Value())) return name->Focus();
    *chosen_ = name->Value();
    AnimCloseWindow();
  }
};

PretendSignIn::PretendSignIn() : StandIn("sign-in"), name_(KeptName()) {}

void PretendSignIn::RegisterWindow() {
  UIWindows::Register<UITestSignInController>();
  UIManager::Instance().AddWindowMeta(kWindow,
                                      {.windowType = UIWindowType::PopupTip, .windowLayer = UIWindowLayer::Max});
}

void PretendSignIn::SignInAs(std::string name) {
  name_ = std::move(name);
  // Written at each change, including the empty name of LogOut, so the next run begins in the same
  // state.
  Files::Write(File(), Json(Json::Object{{"name", name_}}).Write());
}

void PretendSignIn::Initialize(std::function<void()> done, std::function<void(bool)>) {
  Note("Initialize");
  isInitialized_ = true;
  Report(std::move(done));
}

void PretendSignIn::LogIn(LoginKind kind, const Names& permissions, const std::string&, Done done) {
  // Indexed by kind, so these words must stay in the order of LoginKind's values.
  constexpr std::array kKinds{"read", "publish", "limited"};
  std::string call = Format("LogIn {0}", {kKinds[kind]});
  for (auto& permission : permissions) call += " " + permission;
  Note(std::move(call));
  auto* window = UIManager::Instance().OpenWindow<UITestSignInController>(kWindow);
  if (!window) return Answer(done, {.error = "the dialog can't open"});
  auto onAnswer = [this, done](const std::string& name) {
    if (!name.empty()) SignInAs(name);
    // An empty name is reported as cancelled, and whoever was signed in before stays so.
    Answer(done, {.cancelled = name.empty()});
  };
  window->Ask({this, onAnswer});
}

void PretendSignIn::LogOut() {
  Note("LogOut");
  SignInAs("");
}

std::optional<SocialService::AccessToken> PretendSignIn::CurrentAccessToken() const {
  if (!IsLoggedIn()) return std::nullopt;
  Names granted{"public_profile", "email", "publish_actions", "user_friends"};
  // Taking a permission away here lets a test play a player who has refused it.
  for (auto& permission : withheld) std::erase(granted, permission);
  // Counted from this call, so each token asked for has the full lifetime ahead of it.
  const auto expiry = Clock::UtcMs() + kTokenLifetimeMs;
  const auto& secret = ConfigurationController::Instance().APIServerSecret();
  return AccessToken{.text = TestToken::Make("facebook", name_, expiry, secret),
                     .userId = name_,
                     .expiresAtMs = expiry,
                     .permissions = granted};
}

void PretendSignIn::RefreshAccessToken(std::function<void()> done) {
  Note("RefreshAccessToken");
  Report(std::move(done));
}

void PretendSignIn::Graph(Method method, const std::string& path, const Json::Object& form, Done done) {
  Note(Format("Graph {0} {1} {2}", {method == Get ? "GET" : "POST", path, Json(form).Write()}));
  // One answer serves every path: the person's fields for a profile, and an empty data list for
  // queries that expect one. A graphResult set by a test replaces it.
  const Json person = Json::Object{{"id", name_}, {"name", name_}, {"data", Json::List()}};
  Answer(std::move(done), graphResult.value_or(Result{.raw = person.Write()}));
}

void PretendSignIn::AppRequest(const std::string& message, Done done) {
  Note("AppRequest " + message);
  Answer(std::move(done), {.raw = "{}"});
}

void PretendSignIn::LogAppEvent(const std::string& name, std::optional<double> valueToSum,
                                const Json::Object& parameters) {
  Note(Format("LogAppEvent {0} {1} {2}", {name, valueToSum.value_or(0), Json(parameters).Write()}));
}

void PretendSignIn::LogPurchase(double amount, const std::string& currency, const Json::Object& parameters) {
  Note(Format("LogPurchase {0} {1} {2}", {amount, currency, Json(parameters).Write()}));
}

void PretendSignIn::Answer(Done done, Result result) {
  Report([done, result] { done(result); });
}
