#include "game/fx/impacts/DecalSystemManager.h"

#include "engine/core/Fields.h"
#include "engine/core/Random.h"
#include "engine/core/Template.h"
#include "game/core/pools/PooledSceneObject.h"
#include "game/core/pools/SceneObjectPool.h"

#include <algorithm>

using engine::Quaternion;
using engine::Vector3;

namespace
{

const engine::Registration<DecalSystemManager> DECAL_SYSTEM_MANAGER_REGISTRATION("DecalSystemManager");

constexpr int DECAL_POOL_SIZE = 5;
constexpr float SMALLEST_GAP = 0.1f;
constexpr float DECAL_SIZE = 0.1f;
constexpr float HEIGHT_ABOVE_SURFACE = 0.002f;

} // namespace

DecalSystemManager::DecalSystemManager() = default;
DecalSystemManager::~DecalSystemManager() = default;

void DecalSystemManager::DecalHolder::Describe(engine::RecordDescription<DecalHolder>& outRecord)
{
	outRecord.Field("m_Material", &DecalHolder::m_Material);
	outRecord.Field("m_DecalTemplates", &DecalHolder::m_DecalTemplates);
}

void DecalSystemManager::Describe(engine::TypeDescription& outType)
{
	outType.Field("m_Decals", &DecalSystemManager::m_Decals);
}

void DecalSystemManager::HandleCreated()
{
	engine::SceneObject& container = engine::SceneObject::Create("Decal_Container");
	for (DecalHolder& holder : m_Decals)
	{
		if (!holder.m_DecalTemplates.empty())
		{
			holder.DecalPool = SceneObjectPoolWithActiveList<PooledSceneObject>::CreatePool(
			    DECAL_POOL_SIZE, holder.m_DecalTemplates, &container, this);
		}
	}
	ComponentSingleton::HandleCreated();
}

void DecalSystemManager::HandleDestroyed()
{
	ComponentSingleton::HandleDestroyed();
	for (const DecalHolder& holder : m_Decals)
	{
		if (holder.DecalPool != nullptr)
		{
			holder.DecalPool->DestroyPool();
		}
	}
}

void DecalSystemManager::CreateDecal(SoundParticleTable::Material inMaterial, const Vector3& inPosition,
                                     const Quaternion& inRotation, float inScale)
{
	if (Instance() != nullptr)
	{
		Instance()->CreateDecalInternal(inMaterial, inPosition, inRotation, inScale);
	}
}

void DecalSystemManager::CreateDecalInternal(SoundParticleTable::Material inMaterial, const Vector3& inPosition,
                                             const Quaternion& inRotation, float inScale)
{
	const auto holder = std::find_if(m_Decals.begin(), m_Decals.end(), [inMaterial](const DecalHolder& inHolder) {
		return inHolder.m_Material == inMaterial;
	});
	if (holder == m_Decals.end() || holder->DecalPool == nullptr)
	{
		return;
	}
	PooledSceneObject* const decal =
	    holder->DecalPool->AcquireWithPositionLimit(inPosition, SMALLEST_GAP, &IsAnotherDecalObsolete);
	if (decal == nullptr)
	{
		return;
	}
	const auto spin = static_cast<float>(engine::Random::Range(-180, 180));
	const Quaternion rotation = inRotation * Quaternion::FromAxis(spin, Vector3::Forward());
	engine::SceneObject& object = decal->Holder();
	object.SetPose(inPosition + rotation.Forward() * HEIGHT_ABOVE_SURFACE, rotation);
	object.SetLocalScale(Vector3::One() * (inScale * DECAL_SIZE));
	decal->Activate();
}
