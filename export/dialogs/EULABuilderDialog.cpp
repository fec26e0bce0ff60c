#include "export/dialogs/EULABuilderDialog.h"

#include "projects/ProjectAgreement.h"

namespace
{
    struct AgreementTemplate { const char *name, *text; };

    constexpr AgreementTemplate agreementTemplates[]
    {
        { "Standard Commercial License",
          "END USER LICENSE AGREEMENT\n\n"
          "This End User License Agreement (\"Agreement\") is a legal agreement between you and [Company Name] "
          "(\"Licensor\") for the software product identified above (\"Software\").\n\n"
          "BY INSTALLING, COPYING, OR OTHERWISE USING THE SOFTWARE, YOU AGREE TO BE BOUND BY THE TERMS OF THIS "
          "AGREEMENT.\n\n"
          "1. LICENSE GRANT\n"
          "Licensor grants you a non-exclusive, non-transferable license to use the Software on the terms of this "
          "Agreement.\n\n"
          "2. RESTRICTIONS\n"
          "You may not reverse engineer, decompile, or disassemble the Software or any part of it, "
          "or allow anyone to do so on your own behalf.\n\n"
          "3. TERMINATION\n"
          "This license is effective until terminated. It ends automatically, without notice, if you fail to comply with "
          "any term of this Agreement.\n\n"
          "4. LIMITED WARRANTY\n"
          "THE SOFTWARE IS PROVIDED \"AS IS\", WITHOUT WARRANTY OF ANY KIND.\n\n"
          "Copyright (c) [Year] [Company Name]. All rights reserved." },

        { "Open Source License",
          "MIT License\n\n"
          "Copyright (c) [Year] [Company Name]\n\n"
          "Permission is hereby granted, free of charge, to any person obtaining a copy of this software and associated "
          "documentation files (the \"Software\"), to deal in the Software without restriction, including without "
          "limitation the rights to use, copy, modify, merge, publish, distribute, sublicense, and/or sell copies of the "
          "Software, and to permit persons to whom the Software is furnished to do so, subject to the following "
          "conditions:\n\n"
          "The above copyright notice and this permission notice shall be included in all copies or substantial portions "
          "of the Software.\n\n"
          "THE SOFTWARE IS PROVIDED \"AS IS\", WITHOUT WARRANTY OF ANY KIND, EXPRESS OR IMPLIED, INCLUDING BUT NOT "
          "LIMITED TO THE WARRANTIES OF MERCHANTABILITY, FITNESS FOR A PARTICULAR PURPOSE AND NONINFRINGEMENT. IN NO "
          "EVENT SHALL THE AUTHORS OR COPYRIGHT HOLDERS BE LIABLE FOR ANY CLAIM, DAMAGES OR OTHER LIABILITY, WHETHER IN "
          "AN ACTION OF CONTRACT, TORT OR OTHERWISE, ARISING FROM, OUT OF OR IN CONNECTION WITH THE SOFTWARE OR THE USE "
          "OR OTHER DEALINGS IN THE SOFTWARE." },

        { "Custom License", "Enter your custom EULA text here..." }
    };
}

EULABuilderDialog::EULABuilderDialog (juce::ValueTree openProject)
    : ExportForm ("EULA Builder", 18.0f), project (std::move (openProject))
{
    for (const auto& item : agreementTemplates)
        templates->addItem (item.name, templates->getNumItems() + 1);

    templates->setSelectedId (1);

    const auto stored = getProjectAgreement (project);
    makeMultiLine (agreement.control);
    agreement->setText (stored.isNotEmpty() ? stored : "Enter your EULA text here...");

    addButton (loadButton, [this] { loadTemplate(); });
    addButton (saveButton, [this] { saveEULA(); });
}

void EULABuilderDialog::resized()
{
    auto area = placeTitle();

    templates.place (area);
    auto row = templates->getBounds();
    templates->setBounds (row.removeFromLeft (200));
    loadButton.setBounds (row.withTrimmedLeft (10).removeFromLeft (120));

    area.removeFromTop (10);
    agreement.place (area, 200);
    area.removeFromTop (10);
    placeButtons (area.removeFromTop (30), { { &cancelButton, 80 }, { &saveButton, 100 } });
}

void EULABuilderDialog::loadTemplate()
{
    const auto index = templates->getSelectedItemIndex();
    agreement->setText (index >= 0 ? agreementTemplates[index].text : "");
}

void EULABuilderDialog::saveEULA()
{
    if (! setProjectAgreement (project, agreement->getText()))
    {
        showOutcome ("EULA Not Saved", { false, "The EULA text is empty." });
        return;
    }

    juce::NullCheckedInvocation::invoke (onSaved, agreement->getText());
    showOutcome ("EULA Saved", { true, "EULA has been saved to the project settings." });
}
