#pragma once

// Lag compensation: the player's shots are tested against the world of this server frame.
struct ClientInfo
{
	int m_ServerFrame = 0; // of the latest executed command
};
