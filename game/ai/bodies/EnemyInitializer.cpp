#include "game/ai/bodies/EnemyInitializer.h"

#include "engine/core/Fields.h"
#include "game/presentation/lighting/OnWillRenderRedirectorWrapper.h"

namespace
{
const engine::Registration<EnemyInitializer> ENEMY_INITIALIZER_REGISTRATION("EnemyInitializer");
} // namespace

void EnemyInitializer::Describe(engine::TypeDescription& outType)
{
	outType.Field("m_OnWillRenderRedirectors", &EnemyInitializer::m_OnWillRenderRedirectors);
}
