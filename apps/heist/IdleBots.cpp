#include "apps/heist/IdleBots.h"

#include "apps/heist/FightHabits.h"
#include "engine/core/Log.h"
#include "engine/core/Time.h"
#include "game/ai/bodies/AIController.h"
#include "game/ai/framework/HumanBrain.h"
#include "game/ai/memory/HumanResourceList.h"
#include "game/ai/nodes/HumanNodes.h"
#include "game/ai/nodes/objectives/AISafeHelper.h"
#include "game/match/bots/GameModeAIManager.h"

#include <algorithm>

namespace
{

using engine::Vector3;

// Works there, or guards it.
bool IsAtDrill(const HumanMemory& inMemory)
{
	const float reach = inMemory.HumanResources->IsGuardingSafe.GetValue() ? 6.0f : 2.5f; // metres
	const auto& drills = AISafeHelper::ChosenDrills();
	return std::any_of(drills.begin(), drills.end(), [&](const engine::Ref<Drill>& inDrill) {
		return inDrill && engine::Distance(inDrill->Holder().Position(), RootPositionOf(inMemory)) < reach;
	});
}

bool IsTrue(bool inValue)
{
	return inValue;
}

template <class Value>
bool IsTrue(const Value&)
{
	return false; // no answer to yes or no
}

// Where it wants to go, and all that it says yes to.
std::string Describe(const HumanResources& inResources)
{
	const Vector3 way = inResources.MovePosition.GetValue();
	std::string text = fmt::format("on its way to {:.1f} {:.1f} {:.1f},", way.X, way.Y, way.Z);
#define NAME_IF_TRUE(Type, Name, ...) text += IsTrue(inResources.Name.GetValue()) ? " " #Name : "";
	HUMAN_RESOURCES(NAME_IF_TRUE, NAME_IF_TRUE, NAME_IF_TRUE, NAME_IF_TRUE)
#undef NAME_IF_TRUE
	return text;
}

} // namespace

bool IdleBots::HasReasonToStand(const BotHolder& inBot)
{
	constexpr float SIGHT = 25.0f; // metres
	const HumanMemory* const memory = MemoryOf(inBot);
	return memory == nullptr || memory->HumanResources->IsInCover.GetValue() || IsAtDrill(*memory) ||
	       SeesEnemy(*memory, SIGHT);
}

void IdleBots::Look()
{
	constexpr float SAME_SPOT = 0.5f; // metres
	constexpr double TOO_LONG = 10.0;
	const double now = engine::Time::Now();
	for (const BotHolder* bot : GameModeAIManager::Instance()->GetAllAIs())
	{
		if (!bot->m_AICharacterSceneObject)
		{
			continue;
		}
		const Vector3 place = bot->m_AICharacterSceneObject->Position();
		Stand& stand = m_Stands[bot->m_AICharacterSceneObject->InstanceId()];
		if (engine::Distance(place, stand.Place) > SAME_SPOT || HasReasonToStand(*bot))
		{
			stand = {place, now};
		}
		else if (!stand.IsCounted && now - stand.Since >= TOO_LONG)
		{
			stand.IsCounted = true;
			++m_Count;
			engine::Log::Information(fmt::format("Stands about: {} at {:.1f} {:.1f} {:.1f}, {}", bot->m_Name, place.X,
			                                     place.Y, place.Z, Describe(*MemoryOf(*bot)->HumanResources)));
		}
	}
}
