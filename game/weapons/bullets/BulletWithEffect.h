#pragma once

#include "game/fx/impacts/ImpactMaterial.h"
#include "game/weapons/bullets/Bullet.h"

namespace engine
{
class TrailRenderer;
template <class Record>
class RecordDescription;
} // namespace engine

// A bullet with a trail (tracer) and impact effects (particles and decals). It can ricochet and penetrate, and passes
// through its own shooter.
class BulletWithEffect : public Bullet
{
public:
	// Number of ricochets beyond what the template allows. Set it for each shot.
	void SetAdditionalReflections(int inCount) { m_AdditionalReflections = inCount; }

	void Activate() override;

	struct Surface
	{
		SoundParticleTable::Material Material = SoundParticleTable::Material::Default;
		float Penetration = 0.0f;
		bool DoDecal = false;
	};
	static Surface GetMaterial(const engine::SceneObject* inTransform);

	static void Describe(engine::TypeDescription& outType);
	void HandleCreated() override;

protected:
	bool HandleHit(const engine::Ray& inRay, const RaycastHit& inHit, bool inFliesOn, float& outSize) override;
	void AttachProjectileToCollider(const RaycastHit& inHit, const engine::Vector3& inDirection) override;
	void TryDestroy() override;
	virtual void CreateParticle(SoundParticleTable::Material inMaterial, bool inDoDecal, const RaycastHit& inHit);

	// Returns false at the lowest graphics quality.
	static bool ShowsImpacts();

private:
	struct ReflectionInfo
	{
		SoundParticleTable::Material m_Material = SoundParticleTable::Material::Default;
		float m_Probability = 0.0f;

		static void Describe(engine::RecordDescription<ReflectionInfo>& outRecord);
	};
	struct Trail
	{
		engine::Ref<engine::TrailRenderer> Renderer;
		float OriginalTime = 0.0f;
	};

	bool CheckHitSelf(const RaycastHit& inHit, float& outSize);
	bool TryToReflect(SoundParticleTable::Material inMaterial, const RaycastHit& inHit, float& outSize);
	bool HandlePenetration(const RaycastHit& inHit, float inPenetration, float& outSize);
	void RemoveDamageBasedOnPenetration(float inPenetration) { m_Properties.DamageMax *= inPenetration; }
	void FindTrails();

	float m_ReflectionProbabilityMultiplier = 0.7f;
	int m_ReflectionMaximumCount = 1;
	float m_ParticleDistanceOptimizationMultiplier = 1.0f;
	float m_SoundDistanceOptimizationMultiplier = 1.0f;
	// Bullets don't ricochet off materials that aren't listed.
	std::vector<ReflectionInfo> m_ReflectionInfos{{SoundParticleTable::Material::Default, 0.5f},
	                                              {SoundParticleTable::Material::Metal, 1.0f},
	                                              {SoundParticleTable::Material::Flesh, 0.0f},
	                                              {SoundParticleTable::Material::ForceField, 100000.0f}};

	std::vector<Trail> m_Trails;
	int m_AdditionalReflections = 0;
	// State of the current flight.
	float m_ActualProbability = 0.0f;
	int m_ActualReflectionCount = 0;
};
