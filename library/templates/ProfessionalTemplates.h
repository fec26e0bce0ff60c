#pragma once

/** Writes the templates that come with the application, where they are missing. */
void ensureProfessionalTemplates();
