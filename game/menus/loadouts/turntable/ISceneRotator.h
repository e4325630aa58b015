#pragma once

// Camera that turns to the character of either side. Only the older loadout screen has one.
class ISceneRotator
{
public:
	virtual ~ISceneRotator() = default;

	virtual void RotateToHeister() = 0;
	virtual void RotateToCop() = 0;
};
