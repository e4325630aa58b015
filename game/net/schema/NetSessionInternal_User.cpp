#include "game/net/schema/NetSessionInternal_User.h"

#include "engine/core/Log.h"
#include "game/net/schema/BackendEvents.h"
#include "game/net/schema/CharacterStates.h"
#include "game/net/schema/CombatEvents.h"
#include "game/net/schema/ConnectionEvents.h"
#include "game/net/schema/LobbyStates.h"
#include "game/net/schema/MessageEvents.h"
#include "game/net/schema/MoveCommand.h"
#include "game/net/schema/PlayerEvents.h"
#include "game/net/schema/ProjectileStates.h"
#include "game/net/schema/ResultEvents.h"
#include "game/net/schema/SchemaCatalogue.h"
#include "game/net/schema/SelectionEvents.h"
#include "game/net/schema/WorldStates.h"

#include <algorithm>

namespace
{

struct Place
{
	int Order; // of registration; 0: only nested in another type
	const engine::NetType& (*Meta)();
};

// clang-format off
#define TYPE(Role, Id, Order, Name, Class, Parent, Key) {Order, &Class::Meta},
#define EVENT(Id, Name, ...) {Id + 1, &Name::Meta},
#include "game/net/schema/table/Words.inc"
constexpr Place PLACES[] = {
#include "game/net/schema/table/States.inc"
#include "game/net/schema/table/Events.inc"
};
#include "game/net/schema/table/ClearWords.inc"
// clang-format on

} // namespace

std::vector<const engine::NetType*> NetSessionInternal_User::RegisteredTypes()
{
	std::vector<Place> places(std::begin(PLACES), std::end(PLACES));
	std::erase_if(places, [](const Place& inPlace) { return inPlace.Order == 0; });
	std::sort(places.begin(), places.end(), [](const Place& inA, const Place& inB) { return inA.Order < inB.Order; });
	std::vector<const engine::NetType*> types;
	for (const Place& place : places)
	{
		types.push_back(&place.Meta());
	}
	return types;
}

void NetSessionInternal_User::EnvironmentSetup()
{
	for (const engine::NetType* type : RegisteredTypes())
	{
		engine::NetTypes::Register(*type);
	}
	engine::Log::Information(SchemaCatalogue::Text());
}

const std::vector<StateSerializerTypeIds>& StateSerializerTypeIds::All()
{
	static const std::vector<StateSerializerTypeIds> ALL = [] {
		std::vector<const engine::NetType*> states;
		for (const Place& place : PLACES)
		{
			if (place.Meta().GetKind() == engine::NetType::Kind::State)
			{
				states.push_back(&place.Meta());
			}
		}
		std::sort(states.begin(), states.end(), [](const auto* inA, const auto* inB) { return inA->Id() < inB->Id(); });
		std::vector<StateSerializerTypeIds> all;
		for (const engine::NetType* state : states)
		{
			all.push_back({state->Object(), state->Key()});
		}
		return all;
	}();
	return ALL;
}
