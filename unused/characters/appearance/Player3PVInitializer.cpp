/*
 * Registers the component under its name and describes its list of redirectors as a field that
 * data can fill.
 */
#include "unused/characters/appearance/Player3PVInitializer.h"

#include "engine/core/Fields.h"
#include "game/characters/appearance/OnWillRenderRedirectorWrapper.h"

namespace
{
const engine::Registration<Player3PVInitializer> PLAYER3_PV_INITIALIZER_REGISTRATION("Player3PVInitializer");
} // namespace

void Player3PVInitializer::Describe(engine::TypeDescription& outType)
{
	outType.Field("m_OnWillRenderRedirectors", &Player3PVInitializer::m_OnWillRenderRedirectors);
}
