#include "service/storage/Schema.h"

namespace service
{

namespace
{

constexpr const char* UPGRADES[] = {
    R"(
CREATE TABLE players (
	id INTEGER PRIMARY KEY,
	created INTEGER NOT NULL,
	name TEXT,
	name_key TEXT UNIQUE,
	icon TEXT NOT NULL DEFAULT '',
	cash INTEGER NOT NULL CHECK (cash >= 0),
	gold INTEGER NOT NULL CHECK (gold >= 0)
);
CREATE TABLE identities (
	hash BLOB PRIMARY KEY,
	player INTEGER NOT NULL
) WITHOUT ROWID;
CREATE TABLE sessions (
	hash BLOB PRIMARY KEY,
	player INTEGER NOT NULL,
	ends INTEGER NOT NULL,
	last_request TEXT,
	last_answer TEXT
) WITHOUT ROWID;
CREATE INDEX sessions_by_end ON sessions (ends);
CREATE TABLE cards (
	player INTEGER NOT NULL,
	item TEXT NOT NULL,
	place INTEGER NOT NULL,
	uses INTEGER NOT NULL CHECK (uses >= 0),
	level INTEGER NOT NULL,
	spent INTEGER NOT NULL CHECK (spent >= 0 AND spent <= uses),
	PRIMARY KEY (player, item)
) WITHOUT ROWID;
CREATE TABLE player_data (
	player INTEGER NOT NULL,
	key TEXT NOT NULL,
	is_own INTEGER NOT NULL,
	value TEXT NOT NULL,
	updated INTEGER NOT NULL,
	PRIMARY KEY (player, key)
) WITHOUT ROWID;
CREATE TABLE statistics (
	player INTEGER NOT NULL,
	name TEXT NOT NULL,
	version INTEGER NOT NULL,
	value INTEGER NOT NULL,
	PRIMARY KEY (player, name, version)
) WITHOUT ROWID;
CREATE INDEX statistics_by_value ON statistics (name, version, value DESC, player);
CREATE TABLE friends (
	player INTEGER NOT NULL,
	friend INTEGER NOT NULL,
	PRIMARY KEY (player, friend)
) WITHOUT ROWID;
CREATE TABLE requests (
	player INTEGER NOT NULL,
	sender INTEGER NOT NULL,
	sent INTEGER NOT NULL,
	PRIMARY KEY (player, sender)
) WITHOUT ROWID;
CREATE TABLE lobbies (
	id TEXT PRIMARY KEY,
	content TEXT NOT NULL
) WITHOUT ROWID;
CREATE TABLE seats (
	lobby TEXT NOT NULL,
	player INTEGER NOT NULL,
	content TEXT NOT NULL,
	report TEXT,
	PRIMARY KEY (lobby, player)
) WITHOUT ROWID;
CREATE TABLE migrations (
	player INTEGER PRIMARY KEY,
	content TEXT NOT NULL
);
)",
    R"(
CREATE TABLE searches (
	turn INTEGER PRIMARY KEY,
	content TEXT NOT NULL
);
CREATE INDEX sessions_by_player ON sessions (player, ends);
)",
    R"(
CREATE TABLE IF NOT EXISTS parties (
	id TEXT PRIMARY KEY,
	content TEXT NOT NULL
) WITHOUT ROWID;
)",
};

} // namespace

std::span<const char* const> SchemaUpgrades()
{
	return UPGRADES;
}

} // namespace service
