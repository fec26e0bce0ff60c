#pragma once

/** Lets timers and messages run until a timer of this length is due: to show that something does not happen, or that a
    timer has had its turn. Whatever another thread or program does needs a condition. */
void runMessages (int milliseconds);

/** Lets them run until this comes true; false when it did not in time, which is ample for a busy machine. */
bool runMessagesUntil (const std::function<bool()>& condition, int timeoutMs = 20000);

/** Delivers the messages that were posted so far, and those that they post. */
void runPendingMessages();
