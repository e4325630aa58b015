/*
 * Builds one fixed table of token classes with their factories, and hands it to the network layer
 * entry by entry whenever StartBegin runs.
 */
#include "game/net/TokenRegister.h"

#include "engine/core/ComponentType.h"
#include "game/net/schema/tokens/AbilityToken.h"
#include "game/net/schema/tokens/ChosenBuildToken.h"
#include "game/net/schema/tokens/DeveloperMenuToken.h"
#include "game/net/schema/tokens/GlassStatusToken.h"
#include "game/net/schema/tokens/NetConnectToken.h"
#include "game/net/schema/tokens/NetDisconnectToken.h"
#include "game/net/schema/tokens/PlayerToken.h"
#include "game/net/schema/tokens/ProjectileStateToken.h"
#include "game/stats/analytics/MetricsCommonToken.h"
#include "game/stats/records/MatchStatsToken.h"
#include "game/stats/results/MostValuablePlayerToken.h"

namespace
{

const engine::Registration<TokenRegister> TOKEN_REGISTER_REGISTRATION("TokenRegister");

// Expands to one entry per type, in the order of the arguments. The lambda captures nothing, so it
// converts to the plain function pointer Make; its explicit return type is needed because
// make_shared returns a pointer to the concrete class.
template <class... Tokens>
std::vector<TokenRegister::TokenClass> List()
{
	return {{typeid(Tokens), []() -> std::shared_ptr<engine::ProtocolToken> { return std::make_shared<Tokens>(); }}...};
}

} // namespace

const std::vector<TokenRegister::TokenClass>& TokenRegister::Classes()
{
	// Built once, on the first call. Inserting or reordering types would shift the IDs of those
	// behind them.
	static const std::vector<TokenClass> CLASSES =
	    List<NetConnectToken, DeveloperMenuToken, NetDisconnectToken, PlayerToken, AbilityToken, ChosenBuildToken,
	         GlassStatusToken, MatchStatsToken, MostValuablePlayerToken, ProjectileStateToken,
	         GrenadeProjectileStateToken, MetricsCommonToken>();
	return CLASSES;
}

void TokenRegister::StartBegin()
{
	for (const TokenClass& token : Classes())
	{
		engine::TokenRegistry::Register(token.Class, token.Make);
	}
}
