#pragma once

#include "engine/core/Template.h"
#include "game/characters/health/DissolvingUtilities.h"
#include "game/characters/health/HumanStatus.h"

#include <optional>
#include <unordered_map>

namespace engine
{
class CharacterController;
class Light;
class ParticleSystem;
class Texture;
} // namespace engine

namespace FX::Shadows
{
class ShadowTarget;
}

class PooledComponent;

// Health of humans who are seen in third person, with their death effects: the body glows and dissolves, or explodes.
// Effects belong to one death; the next respawn or death cancels them.
class DissolvingHumanStatus : public HumanStatus
{
public:
	// Glow of a body that dies of some type of damage.
	struct DamageDissolveInfo
	{
		engine::Color m_Color;
		float m_DissolveSpeed = 1.0f;
	};

	// The argument is true if the body exploded without a delay.
	engine::Event<bool> OnBodyDisposing;

	DissolvingHumanStatus();
	~DissolvingHumanStatus() override;

	bool CanExplodeFromExplosion(float inRemainingHP) const { return inRemainingHP < -0.25f * MaximumHP(); }
	void Restart() override;

	static void Describe(engine::TypeDescription& outType);
	void HandleCreated() override;
	void HandleEnabled() override;
	void HandleDisabled() override;

protected:
	virtual engine::Color GetDefaultDissolvingColor() const = 0;
	// Returns std::nullopt for damage types that use the default colour.
	virtual std::optional<DamageDissolveInfo> GetDissolveInfo(DamageType inType) const = 0;

	void HumanStatusOnHeadDestroyed(BodyPartStatus& inPart, DamageType inType, const HitInfo* inHit) override;

	std::unordered_map<DamageType, DamageDissolveInfo> m_DissolveColorsMap;

private:
	struct LightHolder
	{
		engine::Ref<engine::Light> m_Light;
		float m_OriginalIntensity = 0.0f;
	};

	void HandleOwnDeath(float inRemainingHP, DamageType inType, const HitInfo* inHit);
	// Cancels all death effects and restores materials and lights.
	void EndDeath();
	bool IsCurrent(int inID) const { return inID == m_DissolveCoroutineID; }
	engine::Task Dissolve(DamageType inType, int inID);
	engine::Task FlareUp(engine::Color inColor, float inSpeed, int inID);
	// Keeps the effect at the hips of the falling body.
	engine::Task FollowBody(engine::Ref<engine::SceneObject> outEffect, int inID);
	engine::Task FadeOut(float inSpeed, int inID);
	engine::Task ExplodeBody(float inDelay, int inID);
	void ShowExplosion();
	void DamageSurroundings();
	engine::Task HideAfter(engine::Ref<engine::SceneObject> outParticle);
	void ReturnToPool(int inID);

	std::optional<DissolvingUtilities::BodyLength> FindLength() const;
	void SwitchRenderers(bool inIsOn);
	void SwitchBodyCollider(bool inIsOn);
	void RestoreLights(float inShare = 1.0f);
	engine::SceneObject* MakeParticle(const engine::Template& inTemplate, engine::SceneObject& inParent) const;

	// --- From the template ---
	std::shared_ptr<engine::Texture> m_NoiseTexture; // noise pattern of the dissolve effect
	float m_DelayBeforeStart = 1.0f;
	float m_DelayAfterEnd = 2.0f;
	float m_Duration = 0.0f;
	float m_ForceDelayedExplosion = 0.0f; // above 0, bodies explode after that many seconds
	std::vector<engine::Template> m_BodyExplosionTemplates;
	DamageType m_BodyExplosionDamageType = DamageType::Explosion;
	float m_BodyExplosionRange = 0.0f; // 0: no damage
	engine::Template m_DissolveTemplate;
	bool m_DestroyAfterDeath = false;

	// --- Found on the body ---
	std::vector<engine::Ref<engine::SceneObject>> m_BodyExplosionParticles;
	engine::Ref<engine::SceneObject> m_DissolveParticle;
	engine::Ref<engine::CharacterController> m_CharacterController;
	engine::Ref<PooledComponent> m_PooledEnemy; // if the body is reused
	engine::Ref<FX::Shadows::ShadowTarget> m_ShadowTarget;
	std::vector<DissolvingUtilities::MaterialHolder> m_MaterialHolders; // set up at the last death
	std::vector<LightHolder> m_Lights;
	engine::Ref<engine::SceneObject> m_ChestTransform;

	bool m_IsHeadDestroyed = false;
	int m_DissolveCoroutineID = 0; // identifies the current death; ends older tasks
};

// Health of bots and remote players.
class SoldierStatus final : public DissolvingHumanStatus
{
public:
	void Restart() override;
	void RestartRagdoll() override;

	static void Describe(engine::TypeDescription& outType);

protected:
	engine::Color GetDefaultDissolvingColor() const override { return m_DefaultColor; }
	std::optional<DamageDissolveInfo> GetDissolveInfo(DamageType inType) const override;

private:
	engine::Color m_DefaultColor{0.0f, 0.0f, 0.0f, 1.0f};
};
