#pragma once

// Cloak of a character, which bots can't see while it is on. No character has one yet.
class ICloakingDevice
{
public:
	enum class State
	{
		Off,
		On,
		GoingOff,
		GoingOn
	};

	virtual ~ICloakingDevice() = default;

	virtual State GetState() const = 0;
};
