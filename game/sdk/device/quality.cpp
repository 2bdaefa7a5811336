#include "game/sdk/device/quality.h"

#include "engine/base/log.h"
#include "engine/platform/app.h"
#include "game/framework/game.h"
#include "game/framework/nodes/render_textures.h"

namespace Vantrel {

SUBSYSTEM(QualitySubSystem);

constexpr int kEnoughSpeed = 1250, kEnoughMemory = 1200;  // megahertz, megabytes

QualitySubSystem::QualityLevel QualitySubSystem::CalculateQualityLevel(const engine::DeviceFacts& device) {
  auto little = [](int has, int enough) { return has > 0 && has < enough; };  // 0: nobody knows
  return little(device.processorSpeed, kEnoughSpeed) || little(device.memory, kEnoughMemory) ? QualityLevel::Medium
                                                                                             : QualityLevel::MobileHigh;
}

void QualitySubSystem::ApplyLevel(QualityLevel level) {
  constexpr int kFrameRates[] = {30, 30, 30, 40, 60, 100}, kSamples[] = {0, 0, 0, 1, 2, 2};
  int rate = kFrameRates[static_cast<int>(level)];
  engine::LogInfo("quality level ", static_cast<int>(level), ", ", rate, " frames a second");
  engine::SetFrameRate(rate);
  if (RenderTextureFactory* textures = RenderTextureFactory::Instance) textures->SetAntiAliasing(kSamples[static_cast<int>(level)]);
}

}  // namespace Vantrel
