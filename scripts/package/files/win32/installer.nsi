; Installs Pexaro for the user who runs it, which needs no administrator, and opens it.
!include WinVer.nsh
Unicode true
Target amd64-unicode
Name "Pexaro"
OutFile "${OUTPUT}"
Icon "${ICON}"
UninstallIcon "${ICON}"
RequestExecutionLevel user
InstallDir "$LOCALAPPDATA\Programs\Pexaro"
SetCompressor /SOLID lzma
AutoCloseWindow true
BrandingText "Pexaro ${VERSION}"
VIProductVersion "${VERSION}.0"
VIAddVersionKey "FileDescription" "Pexaro"
VIAddVersionKey "ProductName" "Pexaro"
VIAddVersionKey "ProductVersion" "${VERSION}"
VIAddVersionKey "FileVersion" "${VERSION}"
VIAddVersionKey "LegalCopyright" ""

LoadLanguageFile "${NSISDIR}/Contrib/Language files/PortugueseBR.nlf"
LoadLanguageFile "${NSISDIR}/Contrib/Language files/Portuguese.nlf"
LoadLanguageFile "${NSISDIR}/Contrib/Language files/English.nlf"
LoadLanguageFile "${NSISDIR}/Contrib/Language files/Spanish.nlf"
LangString isOpen ${LANG_PORTUGUESEBR} "O Pexaro está aberto. Feche a janela dele e tente de novo."
LangString isOpen ${LANG_PORTUGUESE} "O Pexaro está aberto. Feche a janela dele e tente de novo."
LangString isOpen ${LANG_ENGLISH} "Pexaro is open. Close its window and try again."
LangString isOpen ${LANG_SPANISH} "Pexaro está abierto. Cierre su ventana e inténtelo de nuevo."
LangString isTooOld ${LANG_PORTUGUESEBR} "O Pexaro precisa do Windows 10 ou mais novo."
LangString isTooOld ${LANG_PORTUGUESE} "O Pexaro precisa do Windows 10 ou mais novo."
LangString isTooOld ${LANG_ENGLISH} "Pexaro needs Windows 10 or later."
LangString isTooOld ${LANG_SPANISH} "Pexaro necesita Windows 10 o posterior."

!define ENTRY "Software\Microsoft\Windows\CurrentVersion\Uninstall\Pexaro"

Page instfiles
UninstPage uninstConfirm
UninstPage instfiles

; Windows lets nobody replace or remove a program that runs.
!macro waitUntilClosed
  look:
  ClearErrors
  IfFileExists "$INSTDIR\runtime\node.exe" 0 closed
  FileOpen $0 "$INSTDIR\runtime\node.exe" a
  IfErrors open
  FileClose $0
  closed:
  ; Pexaro.exe runs for as long as it says that nothing opens.
  Delete "$INSTDIR\Pexaro.exe"
  IfErrors 0 free
  open:
  MessageBox MB_RETRYCANCEL|MB_ICONEXCLAMATION "$(isOpen)" /SD IDCANCEL IDRETRY look
  SetErrorLevel 1
  Quit
  free:
!macroend

; Updates lie beside the owner's accounts, which stay.
!macro removeProgram
  RMDir /r "$INSTDIR\app"
  RMDir /r "$INSTDIR\runtime"
  RMDir /r "$INSTDIR\licences"
  RMDir /r "$PROFILE\.pexaro\versions"
!macroend

Section
  !insertmacro waitUntilClosed
  !insertmacro removeProgram
  SetOutPath "$INSTDIR"
  File /r "${SOURCE}/*"
  WriteUninstaller "$INSTDIR\uninstall.exe"
  CreateShortcut "$SMPROGRAMS\Pexaro.lnk" "$INSTDIR\Pexaro.exe"
  WriteRegStr HKCU "${ENTRY}" "DisplayName" "Pexaro"
  WriteRegStr HKCU "${ENTRY}" "DisplayVersion" "${VERSION}"
  WriteRegStr HKCU "${ENTRY}" "DisplayIcon" "$INSTDIR\Pexaro.exe"
  WriteRegStr HKCU "${ENTRY}" "UninstallString" '"$INSTDIR\uninstall.exe"'
  WriteRegDWORD HKCU "${ENTRY}" "NoModify" 1
  WriteRegDWORD HKCU "${ENTRY}" "NoRepair" 1
SectionEnd

Function .onInit
  ${IfNot} ${AtLeastWin10}
    MessageBox MB_ICONSTOP "$(isTooOld)" /SD IDOK
    Abort
  ${EndIf}
FunctionEnd

Function .onInstSuccess
  IfSilent +2
  Exec '"$INSTDIR\Pexaro.exe"'
FunctionEnd

Section "Uninstall"
  !insertmacro waitUntilClosed
  !insertmacro removeProgram
  Delete "$INSTDIR\uninstall.exe"
  RMDir "$INSTDIR"
  Delete "$SMPROGRAMS\Pexaro.lnk"
  DeleteRegKey HKCU "${ENTRY}"
  DeleteRegValue HKCU "Software\Microsoft\Windows\CurrentVersion\Run" "Pexaro"
SectionEnd
