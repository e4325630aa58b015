#pragma once

#include "engine/core/Component.h"
#include "engine/core/Event.h"
#include "engine/core/Template.h"
#include "game/defs/characters/DestructionDefs.h"
#include "game/defs/match/GlassState.h"

#include <vector>

namespace engine
{
class AudioSource;
class ParticleSystem;
} // namespace engine

class ObjectStatus;
struct HitInfo;

// A pane that cracks when it is hit and breaks when its health is gone. The server's panes do; clients follow.
class GlassStatus final : public engine::Component
{
public:
	using GlassState = ::GlassState;

	engine::Event<GlassState> OnStateChanged;

	GlassState GetStatus() const { return m_GlassState; }
	// Breaking sounds and scatters shards, unless it happened long ago.
	void SetStatus(GlassState inState, bool inWithEffects);
	// Whole again, in looks and in health.
	void Restart();
	void SetCracked();
	void SetBroken();

	static void Describe(engine::TypeDescription& outType);
	void HandleCreated() override;
	void HandleEnabled() override;
	void HandleDisabled() override;

private:
	using Objects = std::vector<engine::Ref<engine::SceneObject>>;

	void HandleDamage(float inDamage, float inShield, float inHealth, DestructionDefs::DamageType inType,
	                  const HitInfo* inHit, bool inIsTransferred);
	void Show(GlassState inState);

	// --- From the level ---
	Objects m_GlassList;
	Objects m_GlassCrackedList;
	Objects m_GlassFrameList;
	Objects m_GlassBrokenList;
	Objects m_GlassFrameBrokenList;
	engine::Template m_ParticlesObject;

	// --- While playing ---
	engine::Ref<ObjectStatus> m_ObjectStatus;
	engine::Ref<engine::AudioSource> m_AudioSource;
	engine::Ref<engine::ParticleSystem> m_Particles;
	GlassState m_GlassState = GlassState::Unknown;
};
