#pragma once

#include "apps/scripted/ScriptedClient.h"
#include "engine/core/Task.h"

#include <string>

// What a player without hands does at the screens. To be run on a component that survives scene loads.

// A new player's answers on his way into the menu.
struct Newcomer
{
	std::string Name;    // none when he has one
	bool Learns = false; // takes the lesson
};

// A button that he wants to press: by its name or the end of its path, or by how it looks.
struct ScriptedGoal
{
	ScriptedGoal(const char* inPath) : ScriptedGoal(std::string(inPath)) {}
	ScriptedGoal(std::string inPath) : Name(std::move(inPath)), Wanted(ScriptedClient::IsAt(Name)) {}
	ScriptedGoal(std::string inName, ScriptedClient::Wanted inWanted)
	    : Name(std::move(inName)), Wanted(std::move(inWanted))
	{
	}

	std::string Name;
	ScriptedClient::Wanted Wanted;
};

// Presses that button as soon as it is there, and meanwhile whatever else a player has to press on his way to it: he
// accepts the terms, writes his name, closes what explains the menu. The mode's button leads into the party.
engine::Task PressOnTheWay(engine::Ref<ScriptedClient> inPlayer, ScriptedGoal inGoal, Newcomer inNewcomer = Newcomer(),
                           std::string inMode = "Casual Button");

// The same until he stands in the menu.
engine::Task ReachMenu(engine::Ref<ScriptedClient> inPlayer, Newcomer inNewcomer = Newcomer());

// What his wins and his patience have brought him: the first safe is drilled from now on, the free one is opened.
engine::Task SeeToSafes(engine::Ref<ScriptedClient> inPlayer);

// From the menu into a match.
engine::Task EnterMatch(engine::Ref<ScriptedClient> inPlayer, Newcomer inNewcomer = Newcomer(),
                        std::string inMode = "Casual Button");

// Plays so many matches. Then the program ends in the menu.
engine::Task GoThroughMenus(engine::Ref<ScriptedClient> inPlayer, Newcomer inNewcomer, int inMatches);

// What could be pressed now, for the log.
std::string WhatCanBePressed();
void LogAccount();
