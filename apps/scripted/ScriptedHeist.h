#pragma once

#include "apps/scripted/GridPathfinder.h"
#include "engine/core/Component.h"
#include "engine/maths/Vector.h"

#include <optional>
#include <vector>

class Drill;
class ScriptedClient;

// AI for a scripted client in a match. Heisters place drills, repair jammed ones and carry the bags to the van. Police
// guard the safes, and the keen ones jam the drills. All of them shoot at visible enemies and use their throwables and
// abilities.
class ScriptedHeist final : public engine::Component
{
public:
	void SetIsKeen(bool inIsKeen) { m_IsKeen = inIsKeen; }

	void HandleStarted() override;
	void HandleUpdate() override;

private:
	// Position to stand at, and the point to look at from there.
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
	std::optional<engine::Vector3> m_View; // while standing at the goal
	std::vector<engine::Vector3> m_Way;    // remaining waypoints
	engine::Vector3 m_Goal;
	double m_NextSearch = 0.0; // game time
	double m_NextCheck = 0.0;
	engine::Vector3 m_LastPosition;
	engine::Vector3 m_LookedFor; // last known or possible position of an enemy
	double m_EndOfLook = 0.0;
	std::vector<engine::Vector3> m_Unsearched;
};
