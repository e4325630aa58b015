#include "unused/showroom/EffectPreview.h"

#include "engine/core/Fields.h"
#include "engine/core/Random.h"
#include "engine/core/Scene.h"
#include "engine/physics/Collider.h"
#include "engine/physics/PhysicsWorld.h"
#include "game/characters/appearance/OutlineMesh.h"
#include "game/characters/health/ObjectStatus.h"
#include "game/core/pools/PooledSceneObject.h"
#include "game/fx/audio/SoldierAudioManager.h"
#include "game/fx/impacts/DecalSystemManager.h"
#include "game/fx/impacts/SoundParticleManager.h"
#include "game/fx/weapons/SimpleObjectEmitter.h"
#include "game/settings/options/VideoSettings.h"
#include "game/weapons/bullets/Bullet.h"
#include "unused/characters/appearance/CloakingDevice.h"
#include "unused/fx/impacts/DecalManager.h"
#include "unused/fx/weapons/MuzzleFlashWithPreWarm.h"
#include "unused/weapons/bullets/PlasmaBolt.h"

using Settings::VideoSettings;

namespace
{

const engine::Registration<ImpactPreview> IMPACT_PREVIEW_REGISTRATION("ImpactPreview");
const engine::Registration<EffectPreview> EFFECT_PREVIEW_REGISTRATION("EffectPreview");

constexpr float RANGE = 20.0f;
constexpr float DEADLY = 10000.0f;

} // namespace

void ImpactPreview::Describe(engine::TypeDescription& outType)
{
	outType.Field("m_Interval", &ImpactPreview::m_Interval);
	outType.Field("m_Spread", &ImpactPreview::m_Spread);
	outType.Field("m_Count", &ImpactPreview::m_Count);
	outType.Field("m_Bullet", &ImpactPreview::m_Bullet);
	outType.Field("m_IsCut", &ImpactPreview::m_IsCut);
	outType.Field("m_Material", &ImpactPreview::m_Material);
}

void ImpactPreview::HandleStarted()
{
	StartTask(Shoot());
}

// The walls of its view disappear, too, and their bullet holes would float in the next view.
void ImpactPreview::HandleDisabled()
{
	for (auto* hole : engine::FindComponents<PooledSceneObject>())
	{
		hole->Deactivate(true);
	}
}

engine::Task ImpactPreview::Shoot()
{
	for (int i = 0; i < m_Count; ++i)
	{
		ShowShot();
		co_await engine::Seconds(m_Interval);
	}
}

void ImpactPreview::Launch()
{
	constexpr float SPEED = 24.0f;
	auto* const bullet = m_Bullet.Instantiate()->GetComponent<Bullet>();
	bullet->SetBulletPosition(Holder().Position(), Holder().Rotation());
	bullet->SetBulletProperties({.Speed = SPEED, .MaxDistance = RANGE});
	bullet->Activate();
}

void ImpactPreview::ShowShot()
{
	if (m_Bullet)
	{
		Launch();
		return;
	}
	constexpr auto SHOT = DestructionDefs::DamageType::ShotMedium;
	if (m_Material != SoundParticleTable::Material::Default)
	{
		SoundParticleManager::CreateSoundAndParticle(m_Material, SHOT, Holder().Position(), Holder().Rotation());
		return;
	}
	const engine::Vector3 aside = Holder().Right() * engine::Random::Range(-m_Spread, m_Spread) +
	                              Holder().Up() * engine::Random::Range(-m_Spread, m_Spread);
	const engine::Vector3 forward = Holder().Forward();
	const auto hit = engine::PhysicsWorld::Raycast({Holder().Position() + aside, forward}, RANGE);
	if (!hit)
	{
		return;
	}
	if (m_IsCut)
	{
		DecalManager::CreateDecal(DecalManager::DecalType::Blood, DestructionDefs::RaycastHit(*hit), -forward, 1.0f);
		return;
	}
	const engine::Quaternion rotation = engine::Quaternion::LookRotation(hit->Normal);
	const SoundParticleTable::Material material = SoundParticleManager::GetMaterialID(*hit->Collider);
	SoundParticleManager::CreateSoundAndParticle(material, SHOT, hit->Point, rotation, nullptr, 0.1f, 0.1f);
	DecalSystemManager::CreateDecal(material, hit->Point, rotation);
}

void EffectPreview::Describe(engine::TypeDescription& outType)
{
	outType.Field("m_Muzzles", &EffectPreview::m_Muzzles);
	outType.Field("m_Charging", &EffectPreview::m_Charging);
	outType.Field("m_Shells", &EffectPreview::m_Shells);
	outType.Field("m_Victim", &EffectPreview::m_Victim);
	outType.Field("m_Plasma", &EffectPreview::m_Plasma);
	outType.Field("m_Cloak", &EffectPreview::m_Cloak);
	outType.Field("m_Glow", &EffectPreview::m_Glow);
	outType.Field("m_Voice", &EffectPreview::m_Voice);
	outType.Field("m_After", &EffectPreview::m_After);
	outType.Field("m_HasCheapShadows", &EffectPreview::m_HasCheapShadows);
}

void EffectPreview::HandleDisabled()
{
	if (m_HasCheapShadows)
	{
		VideoSettings::m_Shadows.SetValue(Settings::ShadowQuality::Medium);
	}
}

void EffectPreview::HandleStarted()
{
	if (m_HasCheapShadows)
	{
		VideoSettings::m_Shadows.SetValue(Settings::ShadowQuality::Low);
	}
	if (m_Charging)
	{
		m_Charging->StartPreWarm();
	}
	StartTask(Switch());
	StartTask(Fire());
	StartTask(Shout());
}

engine::Task EffectPreview::Fire()
{
	constexpr float SECONDS_BETWEEN_SHOTS = 0.1f;
	while (!m_Muzzles.empty())
	{
		for (const engine::Ref<MuzzleFlash>& muzzle : m_Muzzles)
		{
			muzzle->Flash();
		}
		if (m_Shells)
		{
			m_Shells->Emit();
		}
		co_await engine::Seconds(SECONDS_BETWEEN_SHOTS);
	}
}

engine::Task EffectPreview::Shout()
{
	constexpr float PAUSE = 0.3f;
	for (int category = 0; m_Voice && category < HumanAudioHolder::CATEGORY_COUNT; ++category)
	{
		const float length =
		    SoldierAudioManager::PlaySound(static_cast<HumanAudioHolder::Category>(category), m_Voice.Get());
		co_await engine::Seconds(length * 1.2f + PAUSE);
	}
}

engine::Task EffectPreview::Switch()
{
	co_await engine::Seconds(m_After);
	if (m_Victim)
	{
		m_Victim->DoDamage(DEADLY, DestructionDefs::DamageType::ShotBig, nullptr);
	}
	if (m_Cloak)
	{
		m_Cloak->TurnOff();
	}
	if (m_Glow)
	{
		m_Glow->SetInvulnerability(true);
	}
}

void EffectPreview::HandleUpdate()
{
	if (m_Plasma)
	{
		m_Plasma->UpdateInternal(RANGE);
	}
}
