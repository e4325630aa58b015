#pragma once

#include "engine/animation/AnimationId.h"
#include "engine/net/NetState.h"
#include "engine/net/WireValue.h"

#include <array>
#include <deque>
#include <vector>

namespace engine
{

// How an attached entity's state stands between the game and the packets. On the owner it notes what changed and when;
// elsewhere it takes in what arrives, and moves interpolated values evenly between the arrivals.
class Replica
{
public:
	explicit Replica(NetState& outState);

	const NetType& Type() const { return m_State.Type(); }
	const WireValue& Value(int inProperty) const { return m_Values[static_cast<std::size_t>(inProperty)]; }
	// The step in which the value last changed; 0: it never did.
	int ChangedAt(int inProperty) const { return m_ChangedAt[static_cast<std::size_t>(inProperty)]; }
	int LastChange() const { return m_LastChange; }
	PropertySet ChangedAfter(int inStep) const;

	// On the owner, after it has written the state. Gives what has changed.
	PropertySet Capture(int inStep);

	// When a received value was the owner's, and how far everything had come before it: until then a value that did not
	// come stood still.
	struct Arrival
	{
		int Step = 0;
		double Frame = 0.0;
		double PreviousFrame = 0.0;
		bool IsImmediate = false;
	};
	void Take(int inProperty, const WireValue& inValue, const Arrival& inArrival);
	// The animator parameters of somebody else's character go into its animator here; those of one's own come from it.
	void MirrorAnimator(bool inIsOwn);
	// Like the interpolated values, those for animators wait for the frame that is drawn: a body that crouches before
	// it has come to its cover would be hit where nobody sees it.
	static bool IsDelayed(const Property& inProperty)
	{
		return inProperty.IsInterpolated || inProperty.IsAnimatorParameter;
	}
	// Moves these to where they were in that frame. Gives those that look different now.
	PropertySet Show(double inFrame);

private:
	struct Sample
	{
		double Frame = 0.0;
		std::array<NetValue, 2> Slots;
	};

	struct Track
	{
		const engine::Property* Property;
		std::deque<Sample> Samples;
		bool IsMoving = false;
	};

	void Note(int inProperty, const WireValue& inValue, int inStep);
	void ReadTransforms(PropertySet& outChanged);
	void PlaceTransform(const Property& inProperty) const;
	void AddSample(Track& outTrack, const WireValue& inValue, const Arrival& inArrival) const;
	bool ShowAt(Track& outTrack, double inFrame);
	Track* TrackOf(const Property& inProperty);
	NetValue* Slots(const Property& inProperty) const { return &m_State.SlotAt(inProperty.FirstSlot); }

	NetState& m_State;
	std::vector<WireValue> m_Values;
	std::vector<int> m_ChangedAt;
	int m_LastChange = 0;
	// All links ask the same, one after the other.
	struct Answer
	{
		int Step = -1;
		PropertySet Changed;
	};
	mutable Answer m_LastAnswer;
	std::vector<Track> m_Tracks; // of what is shown late
	std::vector<const Property*> m_Transforms;
	std::vector<std::pair<const Property*, AnimationId>> m_AnimatorParameters;
};

} // namespace engine
