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

// Pane of glass that cracks when hit and breaks when its health is gone. The server decides; clients receive the state.
class GlassStatus final : public engine::Component
{
public:
	using GlassState = ::GlassState;

	engine::Event<GlassState> OnStateChanged;

	GlassState GetStatus() const { return m_GlassState; }
	// inWithEffects: play the sound and particles of breaking. Not for panes that broke long ago.
	void SetStatus(GlassState inState, bool inWithEffects);
	// Restores appearance and health.
	void Restart();
	void SetCracked();
	void SetBroken();

	static void Describe(engine::TypeDescription& outType);
	void HandleCreated() override;
	void HandleEnabled() override;

private:
	using Objects = std::vector<engine::Ref<engine::SceneObject>>;

	void HandleDamage(float inDamage, float inShield, float inHealth, DestructionDefs::DamageType inType,
	                  const HitInfo* inHit, bool inIsTransferred);
	void Show(GlassState inState);

	// --- Set in the level ---
	Objects m_GlassList;
	Objects m_GlassCrackedList;
	Objects m_GlassFrameList;
	Objects m_GlassBrokenList;
	Objects m_GlassFrameBrokenList;
	engine::Template m_ParticlesObject;

	// --- Runtime state ---
	engine::Ref<ObjectStatus> m_ObjectStatus;
	engine::Ref<engine::AudioSource> m_AudioSource;
	engine::Ref<engine::ParticleSystem> m_Particles;
	GlassState m_GlassState = GlassState::Unknown;
};
