#include "game/ai/controllers/DissolvingHumanStatus.h"

#include "engine/core/Fields.h"
#include "engine/core/Log.h"
#include "engine/core/Random.h"
#include "engine/core/Template.h"
#include "engine/core/Time.h"
#include "engine/physics/CharacterController.h"
#include "engine/render/Light.h"
#include "engine/render/ParticleSystem.h"
#include "engine/render/Texture.h"
#include "game/ai/framework/HumanBrain.h"
#include "game/ai/framework/HumanBrain_Component.h"
#include "game/backend/title/PfGameData.h"
#include "game/characters/animation/AnimatorBase.h"
#include "game/characters/appearance/ShadowManager.h"
#include "game/characters/ragdoll/RagdollController.h"
#include "game/characters/ragdoll/RagdollSwitcher.h"
#include "game/characters/records/PlayerGameData.h"
#include "game/core/pools/PooledComponent.h"
#include "game/core/scene/NetworkingUtilities.h"
#include "game/defs/items/LevelStats.h"
#include "game/defs/weapons/WeaponID.h"
#include "game/fx/impacts/SoundParticleManager.h"
#include "game/weapons/explosives/ExplosiveObject.h"

#include <algorithm>

using DestructionDefs::DamageType;
using engine::SceneObject;

namespace
{

const engine::Registration<SoldierStatus> SOLDIER_STATUS_REGISTRATION("SoldierStatus");

constexpr float FAST_DISSOLVE = 1.1f; // faster dissolving begins without a delay
constexpr float FLARE_INTENSITY = 4.0f;
constexpr float FLARE_RANGE = 3.0f;
constexpr float EXPLOSION_SECONDS = 3.0f;
constexpr float BODY_EXPLOSION_FORCE = 30.0f;

constexpr engine::Color FromBytes(float inR, float inG, float inB)
{
	return {inR / 255.0f, inG / 255.0f, inB / 255.0f, 1.0f};
}

} // namespace

DissolvingHumanStatus::DissolvingHumanStatus()
    : m_DissolveColorsMap{
          {DamageType::Electric, {FromBytes(138, 143, 146), 1.0f}},
          {DamageType::DissolveElectric, {FromBytes(138, 143, 146), 2.0f}},
          {DamageType::PlasmaCool, {FromBytes(138, 146, 146), 1.5f}},
          {DamageType::PlasmaHot, {FromBytes(33, 64, 149), 2.5f}},
          {DamageType::Fire, {FromBytes(33, 64, 149), 1.0f}},
      }
{
}

DissolvingHumanStatus::~DissolvingHumanStatus() = default;

void DissolvingHumanStatus::Describe(engine::TypeDescription& outType)
{
	HumanStatus::Describe(outType);
	outType.Field("m_NoiseTexture", &DissolvingHumanStatus::m_NoiseTexture);
	outType.Field("m_DelayBeforeStart", &DissolvingHumanStatus::m_DelayBeforeStart);
	outType.Field("m_DelayAfterEnd", &DissolvingHumanStatus::m_DelayAfterEnd);
	outType.Field("m_Duration", &DissolvingHumanStatus::m_Duration);
	outType.Field("m_ForceDelayedExplosion", &DissolvingHumanStatus::m_ForceDelayedExplosion);
	outType.Field("m_BodyExplosionParticles", &DissolvingHumanStatus::m_BodyExplosionTemplates);
	outType.Field("m_BodyExplosionDamageType", &DissolvingHumanStatus::m_BodyExplosionDamageType);
	outType.Field("m_BodyExplosionRange", &DissolvingHumanStatus::m_BodyExplosionRange);
	outType.Field("m_DissolveParticle", &DissolvingHumanStatus::m_DissolveTemplate);
	outType.Field("m_DestroyAfterDeath", &DissolvingHumanStatus::m_DestroyAfterDeath);
}

void DissolvingHumanStatus::HandleCreated()
{
	HumanStatus::HandleCreated();
	m_CharacterController = GetComponent<engine::CharacterController>();
	m_PooledEnemy = GetComponent<PooledComponent>();
	m_ShadowTarget = GetComponent<FX::Shadows::ShadowTarget>();
	for (engine::Light* light : Holder().GetComponentsInChildren<engine::Light>(true))
	{
		m_Lights.push_back({light, light->Intensity()});
	}
	for (BodyPartStatus* part : Holder().GetComponentsInChildren<BodyPartStatus>(true))
	{
		if (part != this)
		{
			m_ChestTransform = m_ChestTransform ? m_ChestTransform : part->Holder();
		}
	}
	m_ChestTransform = m_ChestTransform ? m_ChestTransform : Holder();
	for (const engine::Template& particle : m_BodyExplosionTemplates)
	{
		m_BodyExplosionParticles.emplace_back(MakeParticle(particle, Holder()));
	}
	m_DissolveParticle = MakeParticle(m_DissolveTemplate, *m_ChestTransform);
}

SceneObject* DissolvingHumanStatus::MakeParticle(const engine::Template& inTemplate, SceneObject& inParent) const
{
	SceneObject* particle = inTemplate.Instantiate(&inParent);
	if (particle != nullptr)
	{
		particle->SetLocalPosition({});
		particle->SetActive(false);
	}
	return particle;
}

void DissolvingHumanStatus::HandleEnabled()
{
	m_IsHeadDestroyed = false;
	HumanStatus::HandleEnabled();
	Listen(OnDestruction, &DissolvingHumanStatus::HandleOwnDeath);
}

void DissolvingHumanStatus::HandleDisabled()
{
	HumanStatus::HandleDisabled();
	EndDeath();
	SwitchBodyCollider(true);
}

void DissolvingHumanStatus::EndDeath()
{
	++m_DissolveCoroutineID;
	for (const engine::Ref<SceneObject>& particle : m_BodyExplosionParticles)
	{
		if (particle)
		{
			particle->SetActive(false);
		}
	}
	if (m_DissolveParticle)
	{
		m_DissolveParticle->SetActive(false);
	}
	DissolvingUtilities::SwitchMaterialToOriginal(m_MaterialHolders);
	RestoreLights();
}

void DissolvingHumanStatus::HumanStatusOnHeadDestroyed(BodyPartStatus& inPart, DamageType inType, const HitInfo* inHit)
{
	m_IsHeadDestroyed = true;
	SoundParticleManager::CreateSoundAndParticle(SoundParticleTable::Material::BloodSpray, inType,
	                                             inPart.Holder().Position(), {});
	ForceKillHuman(inType, inHit);
}

void DissolvingHumanStatus::HandleOwnDeath(float inRemainingHP, DamageType inType, const HitInfo*)
{
	const int id = ++m_DissolveCoroutineID;
	StartTask(DissolvingUtilities::SendToSky(Holder(), this, [this, id] { return id != m_DissolveCoroutineID; }));
	if (Ragdoll() != nullptr)
	{
		Ragdoll()->HideAllGoreParticles();
	}
	const bool isBurst = inType == DamageType::HeadExplosion
	                         ? m_IsHeadDestroyed
	                         : inType == DamageType::Explosion && CanExplodeFromExplosion(inRemainingHP);
	DissolvingUtilities::SwitchMaterialToOriginal(m_MaterialHolders);
	m_MaterialHolders = DissolvingUtilities::SetupMaterials(Holder());
	if (m_ForceDelayedExplosion > 0.0f || isBurst)
	{
		StartTask(ExplodeBody(std::max(m_ForceDelayedExplosion, 0.0f), id));
	}
	else
	{
		StartTask(Dissolve(inType, id));
	}
}

engine::Task DissolvingHumanStatus::Dissolve(DamageType inType, int inID)
{
	OnBodyDisposing(false);
	const std::optional<DamageDissolveInfo> info = GetDissolveInfo(inType);
	const engine::Color color = info ? info->m_Color : GetDefaultDissolvingColor();
	const float speed = info ? info->m_DissolveSpeed : 1.0f;
	if (speed < FAST_DISSOLVE)
	{
		co_await engine::Seconds(m_DelayBeforeStart);
	}
	if (!IsCurrent(inID))
	{
		co_return;
	}
	if (m_DissolveParticle)
	{
		m_DissolveParticle->SetActive(true);
		StartTask(FollowBody(m_DissolveParticle, inID));
	}
	SwitchBodyCollider(false);
	co_await engine::Seconds(2.0f * m_DelayBeforeStart);
	if (auto* particles = m_DissolveParticle ? m_DissolveParticle->GetComponent<engine::ParticleSystem>() : nullptr)
	{
		particles->SetSimulationSpeed(speed);
		if (const std::shared_ptr<engine::Material> material = particles->MaterialInstance())
		{
			material->SetColor("_TintColor", color);
		}
	}
	co_await FlareUp(color, speed, inID);
	if (IsCurrent(inID) && !NetworkingUtilities::IsServer())
	{
		DissolvingUtilities::StartDissolving(m_MaterialHolders, m_NoiseTexture, color);
	}
	co_await FadeOut(speed, inID);
	if (IsCurrent(inID))
	{
		if (m_DissolveParticle)
		{
			m_DissolveParticle->SetActive(false);
		}
		ReturnToPool(inID);
	}
}

engine::Task DissolvingHumanStatus::FlareUp(engine::Color inColor, float inSpeed, int inID)
{
	const float third = m_Duration / 3.0f / inSpeed;
	SceneObject& holder = SceneObject::Create("Flare", m_ChestTransform.Get());
	holder.SetLocalPosition({});
	const engine::Ref<engine::Light> light = holder.AddComponent<engine::Light>();
	light->SetColor(inColor);
	light->SetRange(FLARE_RANGE);
	light->SetMode(engine::Light::LightMode::Unimportant);
	light->SetIntensity(0.0f);
	holder.DestroyAfter(3.1f * third);
	StartTask(FollowBody(holder, inID));
	// Fades in, stays and fades out, for a third of the time each.
	const double start = engine::Time::Now();
	while (IsCurrent(inID) && light)
	{
		const auto passed = static_cast<float>(engine::Time::Now() - start);
		if (passed >= 3.0f * third)
		{
			co_return;
		}
		light->SetIntensity(std::clamp(std::min(passed, 3.0f * third - passed) / third, 0.0f, 1.0f) * FLARE_INTENSITY);
		co_await engine::NextFrame();
	}
	if (light)
	{
		light->Holder().Destroy(); // otherwise it would still shine after the respawn
	}
}

engine::Task DissolvingHumanStatus::FollowBody(engine::Ref<SceneObject> outEffect, int inID)
{
	while (IsCurrent(inID) && outEffect)
	{
		if (const auto body = FindLength())
		{
			outEffect->SetPosition(body->Hips);
		}
		co_await engine::NextFrame();
	}
}

engine::Task DissolvingHumanStatus::FadeOut(float inSpeed, int inID)
{
	const double end = engine::Time::Now() + m_Duration / inSpeed;
	while (IsCurrent(inID))
	{
		const auto left = static_cast<float>(end - engine::Time::Now());
		if (left <= 0.0f || m_MaterialHolders.empty())
		{
			SwitchRenderers(false);
			co_return;
		}
		const float share = std::clamp(left / m_Duration * inSpeed, 0.0f, 1.0f);
		RestoreLights(share);
		DissolvingUtilities::SetDissolved(m_MaterialHolders, 1.0f - share, FindLength());
		co_await engine::NextFrame();
	}
}

std::optional<DissolvingUtilities::BodyLength> DissolvingHumanStatus::FindLength() const
{
	// Uses the bones of the ragdoll, because a player's hitboxes stay where the player stood.
	SceneObject* hips = Ragdoll() != nullptr ? Ragdoll()->GetBoneTransform(engine::BodyBone::Hips) : nullptr;
	SceneObject* head = Ragdoll() != nullptr ? Ragdoll()->GetBoneTransform(engine::BodyBone::Head) : nullptr;
	if (hips == nullptr || head == nullptr)
	{
		return {};
	}
	return DissolvingUtilities::BodyLength{hips->Position(), head->Position()};
}

engine::Task DissolvingHumanStatus::ExplodeBody(float inDelay, int inID)
{
	if (inDelay > 0.0f)
	{
		co_await engine::Seconds(inDelay);
	}
	SwitchRenderers(false);
	SwitchBodyCollider(false);
	ShowExplosion();
	DamageSurroundings();
	OnBodyDisposing(inDelay <= 0.0f);
	co_await engine::Seconds(m_DelayAfterEnd);
	if (IsCurrent(inID))
	{
		ReturnToPool(inID);
	}
}

void DissolvingHumanStatus::ShowExplosion()
{
	const engine::Vector3 place = m_ChestTransform->Position();
	SoundParticleManager::CreateSoundAndParticle(SoundParticleTable::Material::BloodExplosion, DamageType::Script,
	                                             place, {});
	if (m_BodyExplosionParticles.empty())
	{
		return;
	}
	const int index = engine::Random::Range(0, static_cast<int>(m_BodyExplosionParticles.size()));
	if (const engine::Ref<SceneObject>& particle = m_BodyExplosionParticles[index])
	{
		particle->SetPosition(place);
		particle->SetActive(true);
		StartTask(HideAfter(particle));
	}
}

engine::Task DissolvingHumanStatus::HideAfter(engine::Ref<SceneObject> outParticle)
{
	co_await engine::Seconds(EXPLOSION_SECONDS);
	if (outParticle)
	{
		outParticle->SetActive(false);
	}
}

void DissolvingHumanStatus::DamageSurroundings()
{
	const auto* const component = GetComponentInChildren<HumanBrain_Component>();
	BasicBrain* const brain = component != nullptr ? component->GetBrain() : nullptr;
	if (m_BodyExplosionRange <= 0.0f || brain == nullptr)
	{
		return;
	}
	ExplosionProperties explosion;
	explosion.Radius = m_BodyExplosionRange;
	explosion.Damage = LevelStats::GetWeaponDmg(brain->Level(), 1, PfGameData::GetRarity(""));
	explosion.DamageType = m_BodyExplosionDamageType;
	explosion.Force = BODY_EXPLOSION_FORCE;
	ExplosiveObject::DamageSurroundings(brain, *m_ChestTransform, explosion, false, true, WeaponDefs::WeaponID::Error);
}

void DissolvingHumanStatus::ReturnToPool(int inID)
{
	if (!IsCurrent(inID))
	{
		return;
	}
	SwitchBodyCollider(true);
	DissolvingUtilities::SwitchMaterialToOriginal(m_MaterialHolders);
	RestoreLights();
	// On clients, the server decides when the body is removed.
	if (!NetworkingUtilities::HasAuthority())
	{
		return;
	}
	if (m_PooledEnemy)
	{
		m_PooledEnemy->Deactivate(true);
	}
	else if (m_DestroyAfterDeath)
	{
		Holder().Destroy();
	}
}

void DissolvingHumanStatus::SwitchRenderers(bool inIsOn)
{
	for (const DissolvingUtilities::MaterialHolder& holder : m_MaterialHolders)
	{
		// A held weapon may have been destroyed meanwhile.
		if (holder.m_Renderer)
		{
			holder.m_Renderer->SetEnabled(inIsOn);
		}
	}
	if (m_ShadowTarget)
	{
		m_ShadowTarget->SetEnabled(inIsOn);
	}
}

void DissolvingHumanStatus::SwitchBodyCollider(bool inIsOn)
{
	if (m_CharacterController)
	{
		m_CharacterController->SetEnabled(inIsOn);
	}
}

void DissolvingHumanStatus::RestoreLights(float inShare)
{
	for (const LightHolder& holder : m_Lights)
	{
		if (holder.m_Light)
		{
			holder.m_Light->SetIntensity(holder.m_OriginalIntensity * inShare);
		}
	}
}

void DissolvingHumanStatus::Restart()
{
	// A client that has just joined or reconnected may show the death only moments before the respawn, so that its
	// effects are still running.
	EndDeath();
	HumanStatus::Restart();
	SwitchRenderers(true);
	const auto* brain = GetComponentInChildren<HumanBrain_Component>();
	const PlayerGameData* player = PlayerGameData::CurrentClient();
	if (!NetworkingUtilities::HasAuthority() && brain != nullptr && brain->GetBrain() != nullptr && player != nullptr &&
	    brain->GetBrain()->Side != player->MultiplayerSide())
	{
		SwitchBodyCollider(true);
	}
}

void SoldierStatus::Describe(engine::TypeDescription& outType)
{
	DissolvingHumanStatus::Describe(outType);
	outType.Field("m_DefaultColor", &SoldierStatus::m_DefaultColor);
}

std::optional<DissolvingHumanStatus::DamageDissolveInfo> SoldierStatus::GetDissolveInfo(DamageType inType) const
{
	const auto found = m_DissolveColorsMap.find(inType);
	return found != m_DissolveColorsMap.end() ? std::optional(found->second) : std::nullopt;
}

void SoldierStatus::Restart()
{
	DissolvingHumanStatus::Restart();
	RestartRagdoll();
}

void SoldierStatus::RestartRagdoll()
{
	const SceneObject* model = Ragdoll() != nullptr ? &Ragdoll()->Holder() : nullptr;
	auto* animator = GetComponent<AnimatorBase>();
	if (animator == nullptr && model != nullptr)
	{
		animator = model->GetComponent<AnimatorBase>();
	}
	if (animator != nullptr)
	{
		animator->Restart();
	}
	// Includes the normal body that is hidden while the character is a heavy unit: it has died, too, and nothing else
	// restarts it.
	for (RagdollSwitcher* switcher : Holder().GetComponentsInChildren<RagdollSwitcher>())
	{
		switcher->Restart();
	}
}
