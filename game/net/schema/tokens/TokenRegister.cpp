#include "game/net/schema/tokens/TokenRegister.h"

#include "engine/core/ComponentType.h"
#include "game/net/schema/tokens/AbilityToken.h"
#include "game/net/schema/tokens/ChosenBuildToken.h"
#include "game/net/schema/tokens/DeveloperMenuToken.h"
#include "game/net/schema/tokens/GlassStatusToken.h"
#include "game/net/schema/tokens/NetConnectToken.h"
#include "game/net/schema/tokens/NetDisconnectToken.h"
#include "game/net/schema/tokens/PlayerToken.h"
#include "game/net/schema/tokens/ProjectileStateToken.h"
#include "game/stats/MatchStatsToken.h"
#include "game/stats/MetricsCommonToken.h"
#include "game/stats/MostValuablePlayerToken.h"

namespace
{

const engine::Registration<TokenRegister> REGISTRATION("TokenRegister");

// The order gives the numbers by which both ends name the classes: nothing may be put between them.
template <class... Tokens>
void RegisterAll()
{
	(engine::TokenRegistry::Register<Tokens>(), ...);
}

} // namespace

void TokenRegister::StartBegin()
{
	RegisterAll<NetConnectToken, DeveloperMenuToken, NetDisconnectToken, PlayerToken, AbilityToken, ChosenBuildToken,
	            GlassStatusToken, MatchStatsToken, MostValuablePlayerToken, ProjectileStateToken,
	            GrenadeProjectileStateToken, MetricsCommonToken>();
}
