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

// A part of a face as it can look: the local place and turn of each of its bones.
struct BlendState
{
	static constexpr float BlendSpeed = 0.1f; // seconds from one to the next

	std::string m_Description;
	std::vector<engine::Vector3> m_Positions;
	std::vector<engine::Quaternion> m_Rotations;

	// For tools that make poses: another one of the same kind, named after this one.
	template <class Pose>
	static Pose CreateCopy(const Pose& inPose)
	{
		Pose copy = inPose;
		copy.m_Description += "_Copy";
		return copy;
	}
	void Save(const FaceBones& inBones);
	void Load(const FaceBones& outBones) const;
	// On the way from another one; none, or a share of 1, is this one.
	void Blend(const FaceBones& outBones, const BlendState* inPrevious, float inShare) const;

	template <class Record>
	static void DescribeBase(engine::RecordDescription<Record>& outRecord)
	{
		outRecord.Field("m_Description", &BlendState::m_Description);
		outRecord.Field("m_Positions", &BlendState::m_Positions);
		outRecord.Field("m_Rotations", &BlendState::m_Rotations);
	}
};
