#pragma once

#include "game/defs/characters/ReactionDefs.h"
#include "game/fx/impacts/ImpactMaterial.h"
#include "game/player/shooters/FirearmShooters.h"

namespace engine
{
class Material;
}

// Chainsaw: repeatedly cuts what is right in front of the player. The sounds of its engine and the speed of its chain
// depend on whether it starts, idles, cuts or stops.
class ChainsawShooter final : public FirearmShooter
{
public:
	using Material = SoundParticleTable::Material;

	void BeginFire(FireMode inMode) override;
	void StopFire(FireMode inMode) override;
	// Plays the sound of the material that is being cut, until the cutting stops.
	void StartHitSound(Material inMaterial);

	static void Describe(engine::TypeDescription& outType);
	void HandleCreated() override;
	void HandleEnabled() override;
	void HandleDisabled() override;

protected:
	float ComputeSpeed() const override { return 200.0f; }
	float ComputeMaximumDistance() const override { return 1.5f; }
	int GetStartingPoolSize() const override { return 5; }

private:
	using SourceRef = engine::Ref<engine::AudioSource>;

	engine::Task Idle(int inId);
	engine::Task Cut(int inId);
	engine::Task WatchHitSound(int inId);
	void HandleHolsterState(ReactionDefs::AnimatorStateProgress inProgress);
	engine::Task RampChain(float inTarget, float inDuration, int inId);
	void FindScrollingMaterial();

	std::shared_ptr<engine::AudioClip> m_IdleLoopSound;
	std::shared_ptr<engine::AudioClip> m_StartingSound;
	std::shared_ptr<engine::AudioClip> m_StoppingSound;
	std::shared_ptr<engine::AudioClip> m_DefaultMaterialSound;
	std::shared_ptr<engine::AudioClip> m_FleshMaterialSound;
	float m_BaseFireRate = 0.1f; // seconds between cuts

	SourceRef m_AudioSourceIdleLoop;
	SourceRef m_AudioSourceShootingLoop;
	SourceRef m_AudioSourceHitLoop;
	int m_TaskID = 0; // ends the tasks of earlier engine states
	double m_NextFireTimeStamp = 0.0;
	TimeManipulation::TimedObjectNotCompensate m_NextAlloweFireTime;
	std::shared_ptr<engine::Material> m_ScrollingMaterial;
};
