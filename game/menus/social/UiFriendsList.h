#pragma once

#include "engine/core/Component.h"

#include <vector>

struct FriendItemInfo;

// The player's friends, one row each.
// STAND-IN: there is no list yet; its place stays empty.
class UiFriendsList : public engine::Component
{
public:
	virtual void SetItems(const std::vector<FriendItemInfo>& inItems) = 0;
	virtual void ClearItems() = 0;
	// Whether it shows them already.
	virtual bool IsEqual(const std::vector<FriendItemInfo>& inItems) const = 0;
};
