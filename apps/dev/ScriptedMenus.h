#pragma once

#include "apps/scripted/ScriptedClient.h"
#include "engine/core/Task.h"

#include <string>

// UI automation: how scripted players get through the menus. Run these tasks on a component that survives scene loads.

// A new player's choices on the first way to the menu.
struct Newcomer
{
	std::string Name;    // empty if the account has a name
	bool Learns = false; // plays the tutorial
};

// Button to press, found by its name, the end of its path, or a predicate.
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

// Navigates the menus until it can press the wanted button: accepts the terms, enters a name, closes explanations.
// inMode is the button that opens the party.
engine::Task PressOnTheWay(engine::Ref<ScriptedClient> inPlayer, ScriptedGoal inGoal, Newcomer inNewcomer = Newcomer(),
                           std::string inMode = "Casual Button");

// Navigates in the same way until the main menu is free to use.
engine::Task ReachMenu(engine::Ref<ScriptedClient> inPlayer, Newcomer inNewcomer = Newcomer());

// Starts to drill the first safe and opens the free one.
engine::Task HandleSafes(engine::Ref<ScriptedClient> inPlayer);

// Goes from the menu into a match.
engine::Task EnterMatch(engine::Ref<ScriptedClient> inPlayer, Newcomer inNewcomer = Newcomer(),
                        std::string inMode = "Casual Button");

// Plays this many matches, returns to the menu and quits.
engine::Task GoThroughMenus(engine::Ref<ScriptedClient> inPlayer, Newcomer inNewcomer, int inMatches);

// Lists the buttons that can be pressed now, for the log.
std::string WhatCanBePressed();
void LogAccount();
