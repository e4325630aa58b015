#pragma once

#include "engine/animation/BodyBone.h"
#include "engine/core/Component.h"

// Switches a human's model between its animation and a limp body, and takes limbs off it.
class RagdollController : public engine::Component
{
public:
	// Whether the model can lose that part.
	virtual bool PartHasGore(engine::BodyBone inBone) const = 0;
	virtual void HidePart(engine::BodyBone inBone, bool inHide, bool inWithGore) = 0;
	virtual void RestoreAllParts() = 0;
};
