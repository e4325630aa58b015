#pragma once

#include "engine/core/Trackable.h"
#include "engine/maths/Quaternion.h"

#include <string>
#include <vector>

namespace engine
{
class SceneObject;
template <class Record>
class RecordDescription;
} // namespace engine

using FaceBones = std::vector<engine::Ref<engine::SceneObject>>;

// Pose of one part of a face: local position and rotation of each bone.
struct BlendState
{
	static constexpr float BlendSpeed = 0.1f; // blend time in seconds

	std::string m_Description;
	std::vector<engine::Vector3> m_Positions;
	std::vector<engine::Quaternion> m_Rotations;

	void Save(const FaceBones& inBones);
	void Load(const FaceBones& outBones) const;
	// Interpolates from inPrevious to this pose. Applies this pose alone if inPrevious is nullptr or inShare is 1.
	void Blend(const FaceBones& outBones, const BlendState* inPrevious, float inShare) const;

	template <class Record>
	static void DescribeBase(engine::RecordDescription<Record>& outRecord)
	{
		outRecord.Field("m_Description", &BlendState::m_Description);
		outRecord.Field("m_Positions", &BlendState::m_Positions);
		outRecord.Field("m_Rotations", &BlendState::m_Rotations);
	}

	// --- Not called yet ---
	// For pose editors: returns a copy with "_Copy" added to its name.
	template <class Pose>
	static Pose CreateCopy(const Pose& inPose)
	{
		Pose copy = inPose;
		copy.m_Description += "_Copy";
		return copy;
	}
};
