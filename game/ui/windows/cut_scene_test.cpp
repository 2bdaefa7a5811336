// Whatever the clips lack, who changes the scene behind the lift hears of each stage once and in order.
#include "game/ui/windows/cut_scene.h"

#include <gtest/gtest.h>

#include "engine/animation/animator.h"
#include "engine/ui/image.h"
#include "game/framework/neighbours.h"
#include "game/ui/windows/real_windows_test.h"

namespace Vantrel {
namespace {

class CutSceneTest : public RealWindowsTest {
 protected:
  CutSceneCtrl::StageCall Hear() {
    return [this](StageIndex stage) { heard += Cat(heard.empty() ? "" : " ", NameOf(stage)); };
  }
  Ref<CutSceneCtrl> scene = CutSceneCtrl::Instance();
  std::string heard;
};

TEST_F(CutSceneTest, EachStageComesOnceAndItIsHiddenAfterwards) {
  for (CutSceneType type : {CutSceneType::Normal, CutSceneType::Black}) {
    scene->Play(type, Hear());
    EXPECT_EQ(heard, "") << "not yet covered";
    Run(0.65);
    EXPECT_EQ(heard.substr(0, 11), "CoverScreen");
    Run(1.6);
    EXPECT_EQ(std::exchange(heard, ""), "CoverScreen StartOpen End");
    EXPECT_FALSE(scene->node->Active());
    scene->OnStageEvent(0);
    EXPECT_EQ(heard, "");
  }
  EXPECT_EQ(CutSceneCtrl::Instance(), scene);
}

TEST_F(CutSceneTest, ItStaysClosedAsLongAsItIsAskedTo) {
  scene->Play(CutSceneType::Normal, Hear(), 1);
  Run(0.5);
  scene->Play(CutSceneType::Normal, Hear(), 1);
  Run(0.95);
  EXPECT_EQ(heard, "CoverScreen");
  Run(0.1);
  EXPECT_EQ(heard, "CoverScreen StartOpen");
  heard.clear();
  scene->Play(CutSceneType::Black, Hear(), 0.1f);  // shorter than it takes to close
  Run(1);
  EXPECT_EQ(heard, "CoverScreen StartOpen End");
}

TEST_F(CutSceneTest, WithoutClipsAllStagesComeAtOnce) {
  scene->node->Get<Animator>()->Destroy();
  scene->Play(CutSceneType::Normal, Hear(), 3);
  EXPECT_EQ(heard, "CoverScreen StartOpen End");
}

TEST_F(CutSceneTest, WhenItsSceneEndsSoDoesIt) {
  scene->Play(CutSceneType::Normal, Hear());
  Run(0.7);
  windows.ClearAllWindows();
  EXPECT_EQ(heard, "CoverScreen StartOpen End");
  CutSceneCtrl::Instance()->Play(CutSceneType::Black, Hear());
  Run(1);
  EXPECT_EQ(heard, "CoverScreen StartOpen End CoverScreen StartOpen End");
}

TEST_F(CutSceneTest, TheEndMayBeginTheNext) {
  scene->Play(CutSceneType::Black, [&](StageIndex stage) {
    if (stage == StageIndex::End) scene->Play(CutSceneType::Normal, Hear());
  });
  Run(0.9);
  EXPECT_EQ(heard, "");
  Run(2.2);
  EXPECT_EQ(heard, "CoverScreen StartOpen End");
}

TEST_F(CutSceneTest, AMapWithoutPhotographsHasPlainDoors) {
  Ref<Image> photo = scene->node->Find<Image>("Root/PhotoGroup/Photo_Img01");
  EXPECT_TRUE(photo->picture);
  LogCapture log;
  scene->Play(CutSceneType::Normal, nullptr, 0, 99);
  EXPECT_FALSE(photo->node->Active());
  scene->Play(CutSceneType::Normal, nullptr, 0, 11);
  EXPECT_TRUE(photo->node->Active() && photo->picture);
}

TEST_F(CutSceneTest, TheTransitionClosesByItself) {
  TheNeighbours().showTransition();
  Run(3.6);
  EXPECT_TRUE(windows.IsWindowOpen("Home/UITransition"));
  Run(0.2);
  EXPECT_FALSE(windows.IsWindowOpen("Home/UITransition"));
}

}  // namespace
}  // namespace Vantrel
