#pragma once

/* Declares the one free function through which the chat's types are registered. */
void RegisterChatTypes();
