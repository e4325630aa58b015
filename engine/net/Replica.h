#pragma once

#include "engine/animation/AnimationId.h"
#include "engine/net/NetState.h"
#include "engine/net/WireValue.h"

#include <array>
#include <deque>
#include <vector>

namespace engine
{

// The replicated values of an attached entity, between the game and the packets. On the owner it records what changed
// and when. On the other peers it applies what arrives, with snapshot interpolation (entity interpolation) for
// interpolated values.
class Replica
{
public:
	explicit Replica(NetState& outState);

	const NetType& Type() const { return m_State.Type(); }
	const WireValue& Value(int inProperty) const { return m_Values[static_cast<std::size_t>(inProperty)]; }
	// The simulation step in which the value last changed; 0: never.
	int ChangedAt(int inProperty) const { return m_ChangedAt[static_cast<std::size_t>(inProperty)]; }
	int LastChange() const { return m_LastChange; }
	PropertySet ChangedAfter(int inStep) const;

	// Call it on the owner after the state has been written. Returns the changed properties.
	PropertySet Capture(int inStep);

	// The server frame of a received value, and of the packet before it: until then, a value that was not sent had not
	// changed.
	struct Arrival
	{
		int Step = 0;
		double Frame = 0.0;
		double PreviousFrame = 0.0;
		bool IsImmediate = false;
	};
	void Take(int inProperty, const WireValue& inValue, const Arrival& inArrival);
	// Copies the animator parameters: from the animator to the state if inIsOwn is set, otherwise from the state to the
	// animator.
	void MirrorAnimator(bool inIsOwn);
	// Animator parameters are delayed like interpolated values, until their frame is displayed. Otherwise a character
	// that crouches before it has reached its cover would be hit where no player sees it.
	static bool IsDelayed(const Property& inProperty)
	{
		return inProperty.IsInterpolated || inProperty.IsAnimatorParameter;
	}
	// Sets the delayed values to those of that frame. Returns the properties whose displayed value has changed.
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
	void FindSlowTurns(PropertySet& outChanged) const;
	void PlaceTransform(const Property& inProperty) const;
	void AddSample(Track& outTrack, const WireValue& inValue, const Arrival& inArrival) const;
	bool ShowAt(Track& outTrack, double inFrame);
	Track* TrackOf(const Property& inProperty);
	NetValue* Slots(const Property& inProperty) const { return &m_State.SlotAt(inProperty.FirstSlot); }

	NetState& m_State;
	std::vector<WireValue> m_Values;
	std::vector<int> m_ChangedAt;
	int m_LastChange = 0;
	// Cached, because all links ask for the same step, one after the other.
	struct Answer
	{
		int Step = -1;
		PropertySet Changed;
	};
	mutable Answer m_LastAnswer;
	std::vector<Track> m_Tracks; // of delayed properties
	std::vector<const Property*> m_Transforms;
	std::vector<std::pair<const Property*, AnimationId>> m_AnimatorParameters;
};

} // namespace engine
