#pragma once

#include "engine/maths/Quaternion.h"
#include "game/core/scene/ComponentSingleton.h"
#include "game/fx/impacts/ImpactMaterial.h"

#include <memory>
#include <vector>

namespace engine
{
class Template;
template <class Record>
class RecordDescription;
} // namespace engine

class PooledSceneObject;
template <class T>
class SceneObjectPoolWithActiveList;

// Leaves bullet holes and other small marks on surfaces, each for a while, and never two on one spot. A scene may be
// without one.
class DecalSystemManager final : public Singletons::ComponentSingleton<DecalSystemManager>
{
public:
	// It looks along the rotation, and is spun about it by chance.
	static void CreateDecal(SoundParticleTable::Material inMaterial, const engine::Vector3& inPosition,
	                        const engine::Quaternion& inRotation, float inScale = 1.0f);
	// Whether a mark may stand for nothing when another one is wanted beside it.
	static bool IsAnotherDecalObsolete(const PooledSceneObject&) { return false; }

	DecalSystemManager();
	~DecalSystemManager() override;
	void HandleCreated() override;
	void HandleDestroyed() override;

	static void Describe(engine::TypeDescription& outType);

private:
	struct DecalHolder
	{
		SoundParticleTable::Material m_Material = SoundParticleTable::Material::Default;
		std::vector<engine::Template> m_DecalTemplates;
		std::shared_ptr<SceneObjectPoolWithActiveList<PooledSceneObject>> DecalPool; // none without templates

		static void Describe(engine::RecordDescription<DecalHolder>& outRecord);
	};

	void CreateDecalInternal(SoundParticleTable::Material inMaterial, const engine::Vector3& inPosition,
	                         const engine::Quaternion& inRotation, float inScale);

	std::vector<DecalHolder> m_Decals;
};
