#pragma once

#include "engine/core/Component.h"
#include "engine/core/Template.h"
#include "game/defs/match/MultiplayerDefs.h"

#include <vector>

class BasicBrain;
class DistanceInfo;
class ObjectStatus;

// Area healing: heals all players and bots of its side in range once per second. On clients it only shows particles.
class HealingObject final : public engine::Component
{
public:
	void SetSide(MultiplayerDefs::Side inSide) { m_Side = inSide; }

	// Up to the full health; the dead stay dead.
	static void Heal(ObjectStatus& outStatus, float inHealth);

	static void Describe(engine::TypeDescription& outType);
	void HandleEnabled() override;

private:
	engine::Task HealInRange();
	engine::Task ShowHealing();
	void HealIfNear(const engine::SceneObject* inCharacter) const;
	void HealParticipants() const;
	void HealLocalPlayer() const;
	void SpawnParticles(const std::vector<DistanceInfo>& inNear);

	float m_HPPerSecond = 20.0f;
	float m_Range = 2.0f;
	engine::Template m_ParticleSystem;

	MultiplayerDefs::Side m_Side = MultiplayerDefs::Side::NoSide;
	std::vector<engine::Ref<BasicBrain>> m_BasicBrains; // already have particles
};
