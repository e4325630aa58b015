/*
 * Registers the component with the engine by name and describes its field, also by name, so that
 * the engine can find both.
 */
#include "game/defs/Player3PVInitializer.h"

#include "engine/core/Fields.h"
#include "game/presentation/OnWillRenderRedirectorWrapper.h"

namespace
{
const engine::Registration<Player3PVInitializer> REGISTRATION("Player3PVInitializer");
} // namespace

void Player3PVInitializer::Describe(engine::TypeDescription& outType)
{
	outType.Field("m_OnWillRenderRedirectors", &Player3PVInitializer::m_OnWillRenderRedirectors);
}
