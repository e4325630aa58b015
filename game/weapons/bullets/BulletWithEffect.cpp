#include "game/weapons/bullets/BulletWithEffect.h"

#include "engine/core/Fields.h"
#include "engine/core/Random.h"
#include "engine/render/TrailRenderer.h"
#include "game/ai/framework/BaseBrain_Component.h"
#include "game/characters/health/ObjectStatus.h"
#include "game/fx/impacts/DecalSystemManager.h"
#include "game/fx/impacts/SoundParticleManager.h"
#include "game/fx/impacts/SoundParticleMaterial.h"
#include "game/settings/options/VideoSettings.h"

#include <algorithm>

using engine::Quaternion;
using engine::Vector3;
using SoundParticleTable::Material;

namespace
{

const engine::Registration<BulletWithEffect> EFFECT_BULLET_REGISTRATION("BulletWithEffect");

constexpr float MAX_TRAIL = 5.0f;

constexpr float OFFSET_BEHIND_SURFACE = 0.01f;
constexpr float OFFSET_BEHIND_OWNER = 0.05f;
constexpr int MAX_EFFECTS = 9;
// Added to the number of reflections to end them: larger than any limit.
constexpr int NO_MORE_REFLECTIONS = 999;

} // namespace

void BulletWithEffect::ReflectionInfo::Describe(engine::RecordDescription<ReflectionInfo>& outRecord)
{
	outRecord.Field("m_Material", &ReflectionInfo::m_Material);
	outRecord.Field("m_Probability", &ReflectionInfo::m_Probability);
}

void BulletWithEffect::Describe(engine::TypeDescription& outType)
{
	Bullet::Describe(outType);
	outType.Field("m_ReflectionProbabilityMultiplier", &BulletWithEffect::m_ReflectionProbabilityMultiplier);
	outType.Field("m_ReflectionMaximumCount", &BulletWithEffect::m_ReflectionMaximumCount);
	outType.Field("m_ParticleDistanceOptimizationMultiplier",
	              &BulletWithEffect::m_ParticleDistanceOptimizationMultiplier);
	outType.Field("m_SoundDistanceOptimizationMultiplier", &BulletWithEffect::m_SoundDistanceOptimizationMultiplier);
	outType.Field("m_ReflectionInfos", &BulletWithEffect::m_ReflectionInfos);
}

BulletWithEffect::Surface BulletWithEffect::GetMaterial(const engine::SceneObject* inTransform)
{
	const auto* material = inTransform != nullptr ? inTransform->GetComponent<SoundParticleMaterial>() : nullptr;
	return material != nullptr ? Surface{material->GetMaterial(), material->Penetration(), material->DoDecal()}
	                           : Surface{};
}

void BulletWithEffect::HandleCreated()
{
	FindTrails();
}

// Also called by `Activate`, which comes before `HandleCreated` if the template is inactive.
void BulletWithEffect::FindTrails()
{
	if (m_Trails.empty())
	{
		for (engine::TrailRenderer* trail : Holder().GetComponentsInChildren<engine::TrailRenderer>(true))
		{
			m_Trails.push_back({trail, trail->Length()});
		}
	}
}

void BulletWithEffect::Activate()
{
	FindTrails();
	for (const Trail& trail : m_Trails)
	{
		trail.Renderer->SetLength(std::min(MAX_TRAIL, trail.OriginalTime));
		trail.Renderer->Holder().SetPosition(Holder().Position());
		trail.Renderer->Clear();
		trail.Renderer->SetEnabled(true);
	}
	m_ActualReflectionCount = 0;
	m_ActualProbability = m_ReflectionProbabilityMultiplier;
	Bullet::Activate();
	// Other players' bullets fly from their eyes.
	for (const Trail& trail : m_Trails)
	{
		if (ShootTransform() != nullptr)
		{
			trail.Renderer->BeginAt(ShootTransform()->Position());
		}
	}
}

void BulletWithEffect::TryDestroy()
{
	// Waits until the trail has faded.
	StartTask(DeactivateAfter(m_Trails.empty() ? 0.0f : 2.0f * m_Trails.front().Renderer->Length()));
}

// --- Hits, ricochets and penetration ---

bool BulletWithEffect::HandleHit(const engine::Ray& inRay, const RaycastHit& inHit, bool, float& outSize)
{
	const Surface surface = GetMaterial(inHit.transform.Get());
	if (CheckHitSelf(inHit, outSize))
	{
		return false;
	}
	if (m_ActualReflectionCount <= MAX_EFFECTS)
	{
		CreateParticle(surface.Material, surface.DoDecal, inHit);
	}
	if (TryToReflect(surface.Material, inHit, outSize))
	{
		Bullet::HandleHit(inRay, inHit, true, outSize);
		return false;
	}
	const bool isPenetrating = HandlePenetration(inHit, surface.Penetration, outSize);
	Bullet::HandleHit(inRay, inHit, isPenetrating, outSize);
	if (isPenetrating)
	{
		RemoveDamageBasedOnPenetration(surface.Penetration);
	}
	return !isPenetrating;
}

bool BulletWithEffect::CheckHitSelf(const RaycastHit& inHit, float& outSize)
{
	outSize = inHit.distance;
	const auto* status = inHit.transform ? inHit.transform->GetComponent<ObjectStatus>() : nullptr;
	const BaseBrain_Component* target = status != nullptr ? GetTargetBrain(*status) : nullptr;
	if (OwnerBrain() == nullptr || target == nullptr || target->GetBrain() != OwnerBrain())
	{
		return false;
	}
	m_ActualPosition = inHit.point + m_Forward * OFFSET_BEHIND_OWNER;
	for (const Trail& trail : m_Trails)
	{
		trail.Renderer->Clear();
		trail.Renderer->SetEnabled(false);
	}
	return true;
}

bool BulletWithEffect::TryToReflect(Material inMaterial, const RaycastHit& inHit, float& outSize)
{
	if (inMaterial == Material::Water)
	{
		m_ActualReflectionCount += NO_MORE_REFLECTIONS;
		return false;
	}
	if (m_ActualReflectionCount >= m_ReflectionMaximumCount + m_AdditionalReflections || m_ActualProbability <= 0.0f)
	{
		return false;
	}
	const auto info = std::find_if(m_ReflectionInfos.begin(), m_ReflectionInfos.end(),
	                               [&](const ReflectionInfo& inEach) { return inEach.m_Material == inMaterial; });
	// -1 for a head-on hit, near 0 for a grazing one.
	const float steepness = engine::Dot(inHit.normal, m_Forward);
	if (info == m_ReflectionInfos.end() || steepness >= 0.0f ||
	    engine::Random::Value() > (steepness + 1.0f) * info->m_Probability * m_ActualProbability)
	{
		return false;
	}
	m_Forward = engine::Reflect(m_Forward, inHit.normal);
	m_ActualPosition = inHit.point + m_Forward * OFFSET_BEHIND_SURFACE;
	Holder().SetPose(m_ActualPosition, Quaternion::LookRotation(m_Forward));
	outSize = inHit.distance;
	m_ActualProbability *= 0.5f;
	++m_ActualReflectionCount;
	return true;
}

bool BulletWithEffect::HandlePenetration(const RaycastHit& inHit, float inPenetration, float& outSize)
{
	m_ActualPosition = inHit.point + m_Forward * OFFSET_BEHIND_SURFACE;
	outSize = inHit.distance;
	return inPenetration > 0.0f && m_Properties.DamageMax > 0.0f;
}

void BulletWithEffect::AttachProjectileToCollider(const RaycastHit& inHit, const Vector3&)
{
	Bullet::AttachProjectileToCollider(inHit, inHit.normal);
}

bool BulletWithEffect::ShowsImpacts()
{
	return Settings::VideoSettings::m_Graphics.Value() != Settings::BasicVideoQuality::Low;
}

void BulletWithEffect::CreateParticle(Material inMaterial, bool inDoDecal, const RaycastHit& inHit)
{
	if (!ShowsImpacts())
	{
		return;
	}
	const Quaternion rotation = Quaternion::LookRotation(inHit.normal);
	SoundParticleManager::CreateSoundAndParticle(inMaterial, m_DamageType, inHit.point, rotation, nullptr,
	                                             m_ParticleDistanceOptimizationMultiplier,
	                                             m_SoundDistanceOptimizationMultiplier);
	if (inDoDecal)
	{
		DecalSystemManager::CreateDecal(inMaterial, inHit.point, rotation);
	}
}
