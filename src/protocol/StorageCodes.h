#pragma once

// Refusals of a server that keeps its clubs on the player's own machine. Their text names the file or folder, for the
// player to read. They lie between the connection's codes and the game's.
namespace protocol {

enum StorageCode {
    UNKNOWN_KEY = 9001,   // No club here has the device's key.
    CLUB_DAMAGED = 9002,  // Nor has it one that can be read, but it may be one that cannot.
    CANNOT_SAVE = 9003,   // The request is undone.
};

}  // namespace protocol
