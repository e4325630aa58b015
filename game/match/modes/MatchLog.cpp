#include "game/match/modes/MatchLog.h"

#include "engine/core/EnumNames.h"
#include "engine/core/Log.h"
#include "engine/core/Scene.h"
#include "game/characters/health/HitInfo.h"
#include "game/characters/records/BasicBrain.h"
#include "game/characters/records/HumanGameData.h"
#include "game/match/heist/Van.h"
#include "game/match/modes/GameModeBase.h"

namespace
{

template <class E>
std::string Name(E inValue)
{
	return std::string(engine::EnumName(inValue));
}

// Shows whether a drill was interrupted, or has run its full time without finishing.
std::string Progress(const Drill& inDrill)
{
	const float seconds = inDrill.DrilledTime();
	return seconds > 0.0f ? fmt::format(", after {:.1f} of {} s", seconds, inDrill.m_TimeToDrill.Value) : "";
}

std::string NameOf(const engine::SceneObject* inHuman)
{
	const auto* data = inHuman != nullptr ? inHuman->GetComponent<HumanGameData>() : nullptr;
	return data != nullptr ? data->PlayerName() : "";
}

} // namespace

// The level and the mode are destroyed together, so there is no need to unsubscribe.
MatchLog::MatchLog(GameModeBase& outMode) : m_Mode(outMode)
{
	outMode.PropertyChanged.Add(this, &MatchLog::HandleProperty);
	for (Drill* drill : engine::FindComponents<Drill>(true))
	{
		drill->OnDrillStateChanged.Add(this, &MatchLog::HandleDrill);
	}
	for (Van* van : engine::FindComponents<Van>(true))
	{
		van->OnVanContentCountChanged.Add(this, &MatchLog::HandleBag);
	}
}

void MatchLog::HandleProperty(const std::string& inName)
{
	if (inName == "GameState")
	{
		engine::Log::Information("GameState " + Name(m_Mode->GameState()));
	}
}

void MatchLog::HandleDrill(Drill& inDrill)
{
	const std::string safe = Name(inDrill.Difficulty()) + " safe " + std::to_string(inDrill.Index());
	engine::Log::Information("Drill at " + safe + ": " + Name(inDrill.State()) + Progress(inDrill));
	if (inDrill.State() == Drill::DrillState::Finished)
	{
		engine::Log::Information("Opened: " + safe);
	}
}

void MatchLog::HandleBag(int inCount, Drill::DrillDifficulty inSafe)
{
	if (inCount > 0)
	{
		engine::Log::Information("Bag " + std::to_string(inCount) + " in the van, from a " + Name(inSafe) + " safe");
	}
}

void MatchLog::LogAbility(const HumanGameData& inUser, AbilityType inAbility)
{
	engine::Log::Information("Used: " + Name(inAbility) + ", by " + inUser.PlayerName());
}

void MatchLog::LogDeath(const engine::SceneObject& inDead, const HitInfo* inHit)
{
	const BasicBrain* brain = inHit != nullptr ? inHit->m_SourceBrain.Get() : nullptr;
	const std::string killer = NameOf(brain != nullptr ? brain->Memory().RootTransform.Get() : nullptr);
	engine::Log::Information("Died: " + NameOf(&inDead) + (killer.empty() ? "" : ", by " + killer));
}
