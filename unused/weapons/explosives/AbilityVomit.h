#pragma once

#include "engine/core/Template.h"
#include "game/presentation/sectors/SectorComponent.h"

namespace engine
{
class ParticleSystem;
}

class BasicBrain;
class PeriodicDamageInRange;

// A stream of vomit. It lasts for a while and leaves a puddle.
class AbilityVomitEnemyMouth final : public engine::Component
{
public:
	// Set these before activation.
	void SetOwnerBrain(engine::Ref<BasicBrain> inBrain) { m_OwnerBrain = std::move(inBrain); }
	void SetDuration(float inSeconds) { m_Duration = inSeconds; }
	void SetLinkTransform(engine::Ref<engine::SceneObject> inMouth) { m_LinkTransform = std::move(inMouth); }

	static void Describe(engine::TypeDescription& outType);
	void HandleEnabled() override { StartTask(Stream(++m_TaskID)); }
	void HandleDisabled() override { ++m_TaskID; }

private:
	engine::Task Stream(int inTaskID);
	void CreatePuddle();
	void FollowMouth();

	engine::Ref<engine::ParticleSystem> m_VomitParticleSystem;
	engine::Template m_GroundVomit;

	engine::Ref<engine::SceneObject> m_LinkTransform;
	engine::Ref<BasicBrain> m_OwnerBrain;
	int m_TaskID = 0;
	float m_Duration = 3.0f;
};

// A puddle of vomit that does damage over time. It spreads over the ground and disappears after a while.
class AbilityVomitEnemyGround final : public engine::Component
{
public:
	static constexpr float BLOCK_VOMIT_RADIUS = 5.0f;

	void SetOwnerBrain(BasicBrain* inBrain);

	static void Describe(engine::TypeDescription& outType);
	void HandleCreated() override;
	void HandleEnabled() override;
	void HandleDisabled() override;

private:
	engine::Task Spread();
	void CreateSpreadingParticle(const engine::Vector3& inOffset);

	engine::Ref<engine::ParticleSystem> m_VomitGroundParticleSystem;
	engine::Template m_VomitGroundParticleOffset; // template of the spreading parts
	engine::Ref<PeriodicDamageInRange> m_PeriodicDamage;

	float m_Duration = 0.0f;
};

// An area where enemies can't vomit.
class AbilityVomitEnemyGroundBlocker final : public SectorComponent
{
public:
	static void Describe(engine::TypeDescription& outType);
	void HandleEnabled() override;
	void HandleDisabled() override;

private:
	float m_Radius = 2.0f;
	bool m_DrawGizmos = true; // unused by the game
};
