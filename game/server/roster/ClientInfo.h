#pragma once

// Lag compensation: the player's shots are tested against the world of this moment.
struct ClientInfo
{
	int m_ServerFrame = 0;      // of the latest executed command
	float m_FrameOffset = 0.0f; // towards the next or previous frame, -0.5 to 0.5
};
