#pragma once

#include "apps/scripted/GridPathfinder.h"
#include "engine/core/Component.h"
#include "engine/maths/Vector.h"

#include <optional>
#include <vector>

class Drill;
class ScriptedClient;

// Plays a match without hands, beside a ScriptedClient: heisters place drills, set jammed ones going again and carry
// the bags to the van; police guard the safes, and the keen ones among them jam the drills. All shoot at whom they
// see, and throw and use what they have.
class ScriptedHeist final : public engine::Component
{
public:
	void SetIsKeen(bool inIsKeen) { m_IsKeen = inIsKeen; }

	void HandleStarted() override;
	void HandleUpdate() override;

private:
	// Where to stand, and what to look at there.
	struct Goal
	{
		engine::Vector3 Place;
		engine::Vector3 View;
	};

	engine::Task Play();
	std::optional<Goal> ChooseGoal();
	std::optional<Goal> ChooseAsHeister(bool inIsCarryingBag);
	std::optional<Goal> ChooseAsPolice() const;
	template <class Thing, class Condition>
	const Thing* Nearest(Condition inCondition) const;
	engine::Vector3 Position() const;
	Goal LookForEnemies();
	static Goal GuardPlace(const Drill& inDrill);
	void Follow(const Goal& inGoal);
	void StepAsideWhenStuck();

	engine::Task Fight();
	const engine::SceneObject* FindTarget() const;

	bool m_IsKeen = false;
	engine::Ref<ScriptedClient> m_Client;
	GridPathfinder m_Pathfinder;
	std::optional<engine::Vector3> m_View; // while it stands at its goal
	std::vector<engine::Vector3> m_Way;    // the next corner first
	engine::Vector3 m_Goal;
	double m_NextSearch = 0.0; // game time
	double m_NextCheck = 0.0;
	engine::Vector3 m_LastPosition;
	engine::Vector3 m_LookedFor; // where an enemy was seen last, or may be
	double m_EndOfLook = 0.0;
	std::vector<engine::Vector3> m_Unsearched;
};
