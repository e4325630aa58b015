#pragma once

#include "engine/maths/Curve.h"
#include "engine/maths/Quaternion.h"

#include <memory>
#include <string>
#include <vector>

namespace engine
{

class SceneObject;
class ValueSource;
template <class Record>
class RecordDescription;

// Pose of a bone relative to its rest pose.
struct BonePose
{
	Vector3 Position;
	Quaternion Rotation;
	Vector3 Scale = Vector3::One();
};

struct PoseKey : BonePose
{
	float Time = 0.0f;

	static void Describe(RecordDescription<PoseKey>& outRecord);
};

// Keyframes of one object below the animated one. `Name` is a bone's name or a path such as "Frame/Leaf"; the track "."
// is the animated object's root motion.
struct BoneTrack
{
	static constexpr std::string_view ROOT = ".";

	std::string Name;
	std::vector<PoseKey> Keys;

	BonePose At(float inTime) const;

	static void Describe(RecordDescription<BoneTrack>& outRecord);
};

// Animation event: calls an operation on every component of the animated object that has it.
struct ClipEvent
{
	float Time = 0.0f;
	std::string Operation;
	std::string Argument; // a number or a text

	void Send(SceneObject& inObject) const;

	static void Describe(RecordDescription<ClipEvent>& outRecord);
};

// Animation curve: a value over the clip's time that drives the animator's float parameter of the same name.
struct ClipCurve
{
	std::string Name;
	Curve Values;

	static void Describe(RecordDescription<ClipCurve>& outRecord);
};

// A piece of animation. In data files:
//
//     <Clip Name="Open" Length="1.5" Loop="false">
//         <Event Time="0.2" Call="OnSqueak" Argument="0.5"/>
//         <Curve Name="Opening" Values="0 0, 1.5 1"/>
//         <Bone Name="Leaf"><Key Time="0"/><Key Time="1.5" Rotation="0 90 0"/></Bone>
//     </Clip>
struct AnimationClip
{
	std::string Name;
	float Length = 1.0f; // seconds
	bool IsLooping = false;
	std::vector<ClipEvent> Events;
	std::vector<ClipCurve> Curves;
	std::vector<BoneTrack> Bones;

	// Returns the clip's own time, that many seconds after its start: wrapped if the clip loops, otherwise clamped.
	float Wrap(double inTime) const;
	// Returns the root motion between two such times, relative to the pose at the first.
	BonePose RootMotion(double inFrom, double inTo) const;
	// Adds the events between two such times in the order in which they are passed, including those at `inFrom` if
	// `inWithFrom` is set. `inTo` may be the earlier time.
	void CollectEvents(double inFrom, double inTo, bool inWithFrom, std::vector<const ClipEvent*>& outEvents) const;

	// For records that contain a clip's content beside their own fields. Call `Check` afterwards.
	template <class Record>
	static void DescribeContent(RecordDescription<Record>& outRecord)
	{
		outRecord.Field("Length", &AnimationClip::Length);
		outRecord.Field("Loop", &AnimationClip::IsLooping);
		outRecord.Entries("Event", &AnimationClip::Events);
		outRecord.Entries("Curve", &AnimationClip::Curves);
		outRecord.Entries("Bone", &AnimationClip::Bones);
	}
	void Check(const ValueSource& inSource) const;
};

void ReadValue(const ValueSource& inSource, AnimationClip& outValue);

// Clips for clip players and controllers, stored as DATA/PATH.clips: <Clips> with one <Clip> after the other.
struct AnimationClips
{
	std::vector<AnimationClip> Clips;

	static std::shared_ptr<AnimationClips> LoadResource(const std::string& inPath);
	static void Describe(RecordDescription<AnimationClips>& outRecord);
};

} // namespace engine
