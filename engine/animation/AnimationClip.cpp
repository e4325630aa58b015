/*
 * Reads animation clips from records and evaluates them: poses of bones, root motion and passed
 * events. Reading ends with a check that demands a positive length, keys for each bone and sorted
 * times, and the evaluation relies on these without testing them again. Times are seconds since
 * the clip's start and may lie many loops later; root motion and events therefore split a span
 * into passes of the loop.
 */
#include "engine/animation/AnimationClip.h"

#include "engine/core/DataFile.h"

#include <algorithm>
#include <cmath>
#include <cstdlib>

namespace engine
{

namespace
{

// Frame times are rounded: events within this many seconds count as reached.
constexpr double TOLERANCE = 1e-4;

} // namespace

void PoseKey::Describe(RecordDescription<PoseKey>& outRecord)
{
	outRecord.Field("Time", &PoseKey::Time);
	outRecord.Field("Position", &PoseKey::Position);
	outRecord.Field("Rotation", &PoseKey::Rotation);
	outRecord.Field("Scale", &PoseKey::Scale);
}

void BoneTrack::Describe(RecordDescription<BoneTrack>& outRecord)
{
	outRecord.Field("Name", &BoneTrack::Name);
	outRecord.Entries("Key", &BoneTrack::Keys);
}

void ClipEvent::Describe(RecordDescription<ClipEvent>& outRecord)
{
	outRecord.Field("Time", &ClipEvent::Time);
	outRecord.Field("Call", &ClipEvent::Operation);
	outRecord.Field("Argument", &ClipEvent::Argument);
}

void ClipCurve::Describe(RecordDescription<ClipCurve>& outRecord)
{
	outRecord.Field("Name", &ClipCurve::Name);
	outRecord.Field("Values", &ClipCurve::Values);
}

void AnimationClips::Describe(RecordDescription<AnimationClips>& outRecord)
{
	outRecord.Entries("Clip", &AnimationClips::Clips);
}

void ClipEvent::Send(SceneObject& inObject) const
{
	// The operation gets the argument both as number and as text. A text that does not start with
	// a number gives 0 as the number.
	inObject.Call(Operation, {std::strtod(Argument.c_str(), nullptr), Argument});
}

// Times before the first key or after the last give that key's pose. `Keys` must not be empty.
BonePose BoneTrack::At(float inTime) const
{
	const auto after = std::upper_bound(Keys.begin(), Keys.end(), inTime,
	                                    [](float inWhen, const PoseKey& inKey) { return inWhen < inKey.Time; });
	if (after == Keys.begin())
	{
		return Keys.front();
	}
	const PoseKey& before = *(after - 1);
	if (after == Keys.end())
	{
		return before;
	}
	// The divisor is above 0, as the search puts `after` strictly later than `inTime` and `before`
	// no later. Of keys with equal times, the last one counts from that time on.
	const float factor = (inTime - before.Time) / (after->Time - before.Time);
	return {Lerp(before.Position, after->Position, factor), Lerp(before.Rotation, after->Rotation, factor),
	        Lerp(before.Scale, after->Scale, factor)};
}

float AnimationClip::Wrap(double inTime) const
{
	if (IsLooping)
	{
		// Rounding down also wraps negative times: with a length of 2, -0.5 becomes 1.5. The end
		// itself wraps to 0.
		return static_cast<float>(inTime - std::floor(inTime / Length) * Length);
	}
	return std::clamp(static_cast<float>(inTime), 0.0f, Length);
}

BonePose AnimationClip::RootMotion(double inFrom, double inTo) const
{
	BonePose motion;
	const auto track = std::find_if(Bones.begin(), Bones.end(),
	                                [](const BoneTrack& inTrack) { return inTrack.Name == BoneTrack::ROOT; });
	if (track == Bones.end())
	{
		return motion;
	}
	// Each pass of a loop continues from the end of the previous one.
	const double first = IsLooping ? std::floor(inFrom / Length) : 0.0;
	const double last = IsLooping ? std::floor(inTo / Length) : 0.0;
	// With a length of 2, the span from 1.5 to 4.5 is walked as 1.5 to 2, 0 to 2 and 0 to 0.5.
	for (double pass = first; pass <= last; pass += 1.0)
	{
		const double start = pass == first ? inFrom - pass * Length : 0.0;
		const double end = pass == last ? inTo - pass * Length : Length;
		const BonePose before = track->At(std::clamp(static_cast<float>(start), 0.0f, Length));
		const BonePose after = track->At(std::clamp(static_cast<float>(end), 0.0f, Length));
		const Quaternion back = before.Rotation.Inverse();
		// The step is turned into the frame of its own start pose, then by the rotation gathered
		// so far. The position must therefore be added before the rotation is updated.
		motion.Position += motion.Rotation * (back * (after.Position - before.Position));
		motion.Rotation = motion.Rotation * (back * after.Rotation);
	}
	return motion;
}

void AnimationClip::CollectEvents(double inFrom, double inTo, bool inWithFrom,
                                  std::vector<const ClipEvent*>& outEvents) const
{
	if (Events.empty())
	{
		return;
	}
	const bool isForward = inTo >= inFrom;
	// Going backwards, all times are negated, so that the same comparisons serve both directions.
	const double sign = isForward ? 1.0 : -1.0;
	// The start is excluded and the end included, both shifted by the tolerance, so that
	// consecutive spans don't report an event on their border twice.
	const double from = inFrom * sign + (inWithFrom ? -TOLERANCE : TOLERANCE);
	const double to = inTo * sign + TOLERANCE;
	const auto passOf = [this](double inTime) {
		// The tolerance lets a time just short of the loop's end reach the next pass, whose event
		// at 0 already counts.
		return IsLooping ? static_cast<long long>(std::floor((inTime + TOLERANCE) / Length)) : 0;
	};
	const long long firstPass = passOf(inFrom);
	const long long lastPass = passOf(inTo);
	for (long long pass = firstPass;; pass += isForward ? 1 : -1)
	{
		for (std::size_t i = 0; i < Events.size(); ++i)
		{
			const ClipEvent& event = Events[isForward ? i : Events.size() - 1 - i];
			// With a length of 1, an event at 0.2 is tried at 0.2 and 1.2 for the span from 0.9 to
			// 1.3; only 1.2 lies within.
			const double time = (static_cast<double>(pass) * Length + event.Time) * sign;
			if (time > from && time <= to)
			{
				outEvents.push_back(&event);
			}
		}
		if (pass == lastPass)
		{
			return;
		}
	}
}

void AnimationClip::Check(const ValueSource& inSource) const
{
	// Written as a negation so that NaN is refused too. Looping divides by the length.
	if (!(Length > 0.0f))
	{
		inSource.Fail("the clip's length must be above 0");
	}
	const auto isSorted = [&](const auto& inKeys) {
		return std::is_sorted(inKeys.begin(), inKeys.end(),
		                      [](const auto& inA, const auto& inB) { return inA.Time < inB.Time; });
	};
	// The first and last event stand for all the others only because the order is tested before.
	// Equal times are allowed.
	if (!isSorted(Events) || (!Events.empty() && (Events.front().Time < 0.0f || Events.back().Time > Length)))
	{
		inSource.Fail("the events must lie within the clip and be sorted by time");
	}
	for (const BoneTrack& bone : Bones)
	{
		if (bone.Keys.empty() || !isSorted(bone.Keys))
		{
			inSource.Fail("bone '" + bone.Name + "' needs keys that are sorted by time");
		}
	}
}

void ReadValue(const ValueSource& inSource, AnimationClip& outValue)
{
	RecordDescription<AnimationClip> record(inSource, outValue);
	record.Field("Name", &AnimationClip::Name);
	AnimationClip::DescribeContent(record);
	record.RefuseUnknown();
	// Comes last because it compares the events with the length, so both must have been read.
	outValue.Check(inSource);
}

std::shared_ptr<AnimationClips> AnimationClips::LoadResource(const std::string& inPath)
{
	return DataFile::Load<AnimationClips>(inPath, ".clips");
}

} // namespace engine
