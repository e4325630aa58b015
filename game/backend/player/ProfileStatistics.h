#pragma once

// What the profile counts of all the player's matches.
// STAND-IN: the screens of the profile will load the whole record from the backend, and keep it here.
struct ProfileStatistics
{
	static inline int m_CasualMatchesPlayed = 0;
	static inline int m_RankedMatchesPlayed = 0;
	static inline int m_TimePlayed = 0; // seconds
};
