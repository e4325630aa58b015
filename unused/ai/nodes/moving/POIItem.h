#pragma once

#include "engine/core/Component.h"

#include <vector>

class HumanBrain;

// Point of interest: a place in a level where idle or scripted characters do something, and the places that may follow
// it. One character at a time can lock it. Its tasks run here, not in the brain, and end when it is unlocked or
// stopped.
class POIItem : public engine::Component
{
public:
	const engine::Vector3& Position() const { return m_Position; }
	// Zero: any direction.
	virtual engine::Vector3 Direction() const { return m_Direction; }

	// These throw if it is locked already, or not by that character.
	void Lock(HumanBrain* inBrain);
	void Unlock(const HumanBrain* inBrain);
	bool IsLocked() const { return m_LockedByHumanBrain.Get() != nullptr; }
	bool IsLockedBy(const HumanBrain* inBrain) const
	{
		return inBrain != nullptr && m_LockedByHumanBrain.Get() == inBrain;
	}

	// Start and end the action at this place.
	virtual void Accept(HumanBrain& inBrain) = 0;
	virtual void Stop(HumanBrain& inBrain) = 0;

	static void Describe(engine::TypeDescription& outType);
	void HandleCreated() override;
	void HandleDisabled() override { ++m_TaskID; }

protected:
	// Sends the character to the next free place, if there is one.
	engine::Task SelectNextAvailablePOI(int inTaskID);

	int m_TaskID = 0;

private:
	void RandomizePOIs();
	void SendBrainToPOI(POIItem& outNext, HumanBrain& inBrain);

	std::vector<engine::Ref<POIItem>> m_NextPOIItems;
	bool m_RemoveFromScript = false; // leaving it ends the script's control
	engine::Vector3 m_Position;
	engine::Vector3 m_Direction;
	engine::Ref<HumanBrain> m_LockedByHumanBrain;
};
