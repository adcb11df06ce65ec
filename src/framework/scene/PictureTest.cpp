/*
 * Checks pictures, cameras and scene helpers together: pixels are compared directly, time advances
 * by Engine::Step, and weak or node references show what was let go. The fixture points the file
 * folders at a temporary one and provides the coroutines and the texture factory. Figures stands
 * in for the asset source where a test needs templates.
 */
#include <gtest/gtest.h>
#include <sys/resource.h>
#include <unistd.h>

#include <filesystem>

#include "engine/draw/Pictures.h"
#include "engine/io/Files.h"
#include "engine/scene/Engine.h"
#include "engine/scene/Template.h"
#include "engine/testing/LogRecorder.h"
#include "framework/scene/Arrow.h"
#include "framework/scene/CameraManager.h"
#include "framework/scene/GameplayInfoManager.h"
#include "framework/scene/RenderTextures.h"
#include "framework/time/CoroutineManager.h"
#include "library/scene/Followers.h"
#include "library/scene/SceneRenderer.h"
#include "library/scene/ShareUtils.h"
#include "library/scene/UIGameObjectWrapper.h"
#include "library/scene/Unit.h"

namespace {

constexpr std::uint32_t kRed = 0xff0000ff, kGreen = 0xff00ff00;  // alpha highest, red lowest

std::shared_ptr<Texture> Plain(int width, int height, std::uint32_t color) {
  auto texture = std::make_shared<Texture>();
  texture->width = width;
  texture->height = height;
  texture->pixels.assign(static_cast<std::size_t>(width * height), color);
  return texture;
}

struct PictureTest : testing::Test {
  PictureTest() {
    Files::SetFolders(folder, shipped);
    coroutines.Init();
    coroutines.ToGlobal();
    factory.ToGlobal();
  }
  ~PictureTest() override {
    coroutines.Release();
    Engine::Shutdown();
    Files::SetFolders(data, shipped);
    std::filesystem::remove_all(folder);
  }
  // Read before the constructor's body redirects the folders, so that the destructor can put the
  // old ones back.
  const std::string data = Files::DataFolder(), shipped = Files::ShippedFolder();
  // The process id keeps test runs that happen side by side out of each other's folder.
  const std::string folder = testing::TempDir() + "pictures" + std::to_string(getpid());
  CoroutineManager coroutines;
  RenderTextureFactory factory;
};

TEST_F(PictureTest, AWatermarkCoversTheCornerByItsAlpha) {
  auto picture = Plain(4, 3, kRed), mark = Plain(2, 2, kGreen);
  mark->pixels[1] = 0;
  // The 2 by 2 mark lands on pixels 6, 7, 10 and 11 of the 4 by 3 picture. Its second pixel is
  // clear, so pixel 7 stays red.
  ShareUtils::AddWatermark(*picture, *mark, 0, 0);
  EXPECT_EQ(picture->pixels,
            (std::vector<std::uint32_t>{kRed, kRed, kRed, kRed, kRed, kRed, kGreen, kRed, kRed, kRed, kGreen, kGreen}));
  ShareUtils::AddWatermark(*picture, *Plain(9, 9, kGreen), -2, -2);
  EXPECT_EQ(picture->pixels, Plain(4, 3, kGreen)->pixels) << "a mark that is too large is cut off";
}

TEST_F(PictureTest, TheLastTwoSharedPicturesAreKept) {
  LogRecorder log;
  const auto first = ShareUtils::ShareImg(Plain(8, 8, kRed)), second = ShareUtils::ShareImg(Plain(8, 8, kRed));
  EXPECT_NE(first, second);
  // Two paths are used in turn: the third picture replaces the first one's file, which is why the
  // file read below is 16 wide.
  EXPECT_EQ(ShareUtils::ShareImg(Plain(16, 8, kGreen)), first);
  auto shared = Pictures::Decode(Files::Read(first).value());
  ASSERT_TRUE(shared);
  EXPECT_EQ(shared->width, 16);
  EXPECT_GT(shared->pixels[0] >> 8 & 255, 250u);
  EXPECT_FALSE(Pictures::Decode("GIF89a"));
  EXPECT_FALSE(Pictures::Decode(Files::Read(first)->substr(0, 20)));
}

TEST_F(PictureTest, APictureThatIsCutOffEndsAtOnce) {
  const auto whole = Pictures::EncodePng(*Plain(8, 8, kRed));
  EXPECT_TRUE(Pictures::Decode(whole));
  // Tries each shorter length, from nothing at all to the whole less one byte.
  for (std::size_t length = 0; length < whole.size(); ++length) EXPECT_FALSE(Pictures::Decode(whole.substr(0, length)));
}

// Where a decoder might look elsewhere for the size than the check does, the file is refused.
TEST_F(PictureTest, ASmallFileThatClaimsAHugePictureGetsNoMemory) {
  // This is the peak of the process and doesn't fall again, so memory that was taken and freed at
  // once shows up too.
  const auto mostMemory = [] {
    rusage used{};
    getrusage(RUSAGE_SELF, &used);
    return used.ru_maxrss;
  };
  const auto usedBefore = mostMemory();
  auto huge = Pictures::EncodeJpeg(*Plain(8, 8, kRed), 75);
  const auto frame = huge.find("\xff\xc0");
  // In a JPEG frame header the marker, the length and the sample precision take 5 bytes; height
  // and width follow with 2 bytes each.
  huge.replace(frame + 5, 4, "\x75\x30\x75\x30");  // 30000 by 30000
  // The header is tried in its plain place, after an extra fill byte and after stray bytes.
  for (auto* before : {"", "\xff", "stray"}) {
    auto hidden = huge;
    EXPECT_FALSE(Pictures::Decode(hidden.insert(frame, before)));
  }
  // At 4 bytes a pixel the claimed size would need 3.6 GB, far above this limit of about 1 GB.
  EXPECT_LT(mostMemory() - usedBefore, 1'000'000) << "kilobytes";
}

TEST_F(PictureTest, TwoSparePicturesOfASizeAreKept) {
  std::weak_ptr<Texture> textures[3];
  {
    // These owners end with the block. After that a texture lives on only if the factory keeps it,
    // which the weak pointers reveal.
    std::shared_ptr<Texture> out[3];
    for (int i = 0; i < 3; ++i) textures[i] = out[i] = factory.Create("a", 8, 4);
    for (auto& texture : out) factory.Destroy(texture);
    // Giving the first one back again must not disturb the two that are kept.
    factory.Destroy(out[0]);
  }
  EXPECT_TRUE(textures[2].expired());
  EXPECT_EQ(factory.Create("b", 8, 4), textures[1].lock());
  EXPECT_EQ(factory.Create("c", 8, 4), textures[0].lock());
  EXPECT_EQ(textures[0].lock()->name, "c");
}

TEST_F(PictureTest, ACameraDrawsForAsLongAsItIsAsked) {
  auto* camera = Node::Create()->Add<Camera>();
  camera->background = {0, 1, 0, 1};
  auto* image = Node::Create()->Add<RawImage>();
  image->GetNode()->SetSize({8, 8});
  SceneRenderer renderer("garden", camera, image);
  renderer.Render(2);
  EXPECT_EQ(image->texture->pixels.front(), kGreen);
  Engine::Step(1);
  // The second request counts from its own moment: made at 1 second, it lasts until 3. The camera
  // is therefore still on at 2.5 seconds.
  renderer.Render(2);
  Engine::Step(1.5);
  EXPECT_TRUE(camera->Enabled());
  Engine::Step(0.5);
  EXPECT_FALSE(camera->Enabled());
  renderer.Render(2);
  renderer.Dispose();
  EXPECT_FALSE(image->texture);
  EXPECT_FALSE(camera->Enabled()) << "it never draws over the screen";
}

TEST_F(PictureTest, APictureIsTakenAfterAWhile) {
  auto camera = CameraManager::CreateCamera("Studio");
  camera->background = {0, 1, 0, 1};
  auto* image = Node::Create()->Add<RawImage>();
  image->GetNode()->SetSize({8, 8});
  SceneRenderer2 renderer("garden", camera, image);
  renderer.Render(1);
  Engine::Step(0.5);
  EXPECT_EQ(image->color.a, 0);
  // The background changes halfway through the wait. A red picture proves that it was taken at the
  // end, while the image stayed invisible until then.
  camera->background = {1, 0, 0, 1};
  Engine::Step(0.5);
  EXPECT_EQ(image->color, Color());
  EXPECT_EQ(image->texture->pixels.front(), kRed);

  const auto photo = Pictures::Decode(PhotoGrapher(camera).CamCapture());
  ASSERT_TRUE(photo);
  // The lowest byte is red. It is only compared with a bound, as encoding may shift the colour a
  // little.
  EXPECT_GT(photo->pixels.back() & 255, 250u);
  renderer.Dispose();
  EXPECT_EQ(PhotoGrapher(camera).CamCapture(), "");
}

TEST_F(PictureTest, TheWorldsCameraIsKnownWhileItIsOff) {
  Ref<Camera> camera = Node::Create()->Add<Camera>();
  EXPECT_EQ(CameraManager::MainCamera(), camera);
  // Switching the node off must not lose the camera; only destroying it does.
  camera->GetNode()->SetActive(false);
  EXPECT_EQ(CameraManager::MainCamera(), camera);
  camera->GetNode()->Destroy();
  EXPECT_FALSE(CameraManager::MainCamera());
}

// A dog that is all head, and an arrow.
struct Figures : AssetSource {
  // The source is in place for as long as this object lives, so a test declares it before it loads
  // anything.
  Figures() {
    RegisterEngineComponents();
    SetAssetSource(this);
  }
  ~Figures() override { SetAssetSource(nullptr); }
  std::shared_ptr<Asset> Load(std::string_view path, std::string_view) override {
    if (path == "Home/Arrow") return ParseTemplate(R"(<Node name="Arrow"/>)", "Arrow");
    // Other paths have no asset, which gives the figure test its failed load.
    if (path != "Dog") return nullptr;
    return ParseTemplate(R"(<Node name="Dog"><Image name="Head" color="#ff0000"/></Node>)", "Dog");
  }
};

TEST_F(PictureTest, AnArrowBobsBesideItsTarget) {
  Figures figures;
  auto* arrow = Node::Create()->Add<Arrow>();
  auto* target = Node::Create();
  target->SetPosition({5, 0});
  arrow->SetTarget(target, Arrow::UP, 1);
  // The arrow first stood below the target and bobbed along y. If that bob were still running, y
  // would not stay 0.
  arrow->SetTarget(target, Arrow::LEFT, 1);
  auto* look = arrow->GetNode()->Children().at(0);
  float nearest = 100, furthest = 0;
  // Five seconds cover ten legs of half a second, so both ends of the bob are reached.
  for (int i = 0; i < 100; ++i) {
    Engine::Step(0.05);
    EXPECT_EQ(look->Position().y, 0);
    nearest = std::min(nearest, look->Position().x);
    furthest = std::max(furthest, look->Position().x);
  }
  EXPECT_NEAR(nearest, 7, 0.05);
  EXPECT_NEAR(furthest, 7.5, 0.05);
}

TEST_F(PictureTest, AFigureWearsAnotherColourForAWhile) {
  Figures figures;
  GameplayInfoManager infos;
  infos.ToGlobal();
  Ref<Node> body;
  {
    Unit dog;
    LogRecorder log;
    dog.Load("Cat", [](Node*) { ADD_FAILURE(); });
    EXPECT_EQ(log.errors, 1);
    dog.Load("Dog", [&](Node* model) { body = model; });
    // A depth of 2 looks at the head itself and at its parent.
    EXPECT_EQ(infos.QueryByTransform(dog.GetBone("Head"), 2)->id, dog.GetID());
    auto head = UIGameObjectWrapper(body).GetItem<Image>("Head");
    dog.SetColor({0, 0, 1});
    EXPECT_EQ(head->color.b, 1);
    // Red is the colour that the template gives the head.
    dog.ResetColor();
    EXPECT_EQ(head->color.r, 1);
    // The head is an image without a button, so there is nothing to bind.
    EXPECT_FALSE(UIGameObjectWrapper(body).BindButton("Head", nullptr));
  }
  // The unit ended with the block and took its model along.
  EXPECT_FALSE(body);
}

TEST_F(PictureTest, ANodeHidesWhenAnotherComesNear) {
  auto* guest = Node::Create();
  auto* sign = Node::Create()->Add<DistanceWatcher>();
  sign->reference = guest;
  // No distance is set, so the watcher's default applies: at 1.5 the sign is still shown, at 1.4
  // it is hidden.
  guest->SetPosition({1.5f, 0});
  Engine::Step(0.1);
  EXPECT_TRUE(sign->GetNode()->Active());
  guest->SetPosition({1.4f, 0});
  Engine::Step(0.1);
  EXPECT_FALSE(sign->GetNode()->Active());
}

}  // namespace
