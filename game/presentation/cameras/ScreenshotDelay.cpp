/*
 * Registers a component that holds a delay in seconds and exposes it as a data field.
 */
#include "game/presentation/cameras/ScreenshotDelay.h"

#include "engine/core/Fields.h"

namespace
{
const engine::Registration<ScreenshotDelay> SCREENSHOT_DELAY_REGISTRATION("ScreenshotDelay");
} // namespace

void ScreenshotDelay::Describe(engine::TypeDescription& outType)
{
	outType.Field("m_Seconds", &ScreenshotDelay::m_Seconds);
}
