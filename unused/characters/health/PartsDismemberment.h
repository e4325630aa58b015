#pragma once

#include "engine/core/Component.h"

#include <vector>

namespace engine
{
class Collider;
class Light;
class ParticleSystem;
class RigidBody;
template <class Record>
class RecordDescription;
} // namespace engine

// Blows the loose parts off an object.
class PartsDismemberment final : public engine::Component
{
public:
	struct DismembermentInfo
	{
		engine::Ref<engine::RigidBody> m_Part;
		float m_DestroyAfter = 0.0f; // seconds

		static void Describe(engine::RecordDescription<DismembermentInfo>& outRecord);
	};

	// Called by animation clips and triggers. Has no effect in the first second.
	void DoDestruction();

	static void Describe(engine::TypeDescription& outType);
	void HandleStarted() override;

private:
	struct PartInfo
	{
		engine::Ref<engine::RigidBody> m_Rigidbody;
		engine::Ref<engine::Collider> m_Collider;
		engine::Ref<engine::ParticleSystem> m_ParticleSystem;
		engine::Ref<engine::Light> m_Light;
		float m_DestroyAfter;
	};

	engine::Task CollectParts();
	void BlowOff(const PartInfo& inPart);

	std::vector<DismembermentInfo> m_DismembermentInfos;
	float m_Force = 0.0f;

	std::vector<PartInfo> m_PartInfos;
};
