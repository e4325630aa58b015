#pragma once

#include "engine/net/NetBehaviour.h"

class Player_ThrowingKnifeDynamicHitEvent;
class Player_ThrowingKnifeStaticHitEvent;

// A thrown knife, as all peers see it.
class ThrowingKnifeState : public engine::NetBehaviour
{
public:
	virtual void HandleStaticHitEvent(Player_ThrowingKnifeStaticHitEvent& inEvent) = 0;
	virtual void HandleDynamicHitEvent(Player_ThrowingKnifeDynamicHitEvent& inEvent) = 0;
};
