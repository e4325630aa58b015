#pragma once

// Counts down to the moment when an idle player is sent away.
// STAND-IN: nothing on the screen counts yet.
class DisconnectWarningHUD
{
public:
	virtual void SetActive(bool inIsActive) = 0;

protected:
	~DisconnectWarningHUD() = default;
};
