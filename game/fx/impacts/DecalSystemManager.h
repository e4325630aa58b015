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

// Places bullet holes and other small decals from object pools. Each disappears after a while, and none is placed on
// top of another. A scene may have no manager; then no decals are created.
class DecalSystemManager final : public Singletons::ComponentSingleton<DecalSystemManager>
{
public:
	// The decal faces along inRotation's forward axis, with a random roll.
	static void CreateDecal(SoundParticleTable::Material inMaterial, const engine::Vector3& inPosition,
	                        const engine::Quaternion& inRotation, float inScale = 1.0f);
	// Whether a nearby decal may be ignored when a new one is placed. Never.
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
		std::shared_ptr<SceneObjectPoolWithActiveList<PooledSceneObject>> DecalPool; // null without templates

		static void Describe(engine::RecordDescription<DecalHolder>& outRecord);
	};

	void CreateDecalInternal(SoundParticleTable::Material inMaterial, const engine::Vector3& inPosition,
	                         const engine::Quaternion& inRotation, float inScale);

	std::vector<DecalHolder> m_Decals;
};
